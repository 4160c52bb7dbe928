-- The server's side of the game.
local pb = require("pb")
local types = require("Game/Messages")

NetSystem = {}

local greeted = false

-- The host names the server as "HOST:PORT". Without one the game runs offline.
function NetSystem.Connect()
  local host, port = (os.getenv("GAME_SERVER") or ""):match("^(.+):(%d+)$")
  if host then Client.NetManager.Instance:ConnectServer(host, math.tointeger(port)) end
end

function NetSystem.Send(number, message)
  Client.NetManager.Instance:SendBytesMsg(number, pb.encode(types[number], message))
end

function NetSystem.HandleMsg(number, body)
  local message = pb.decode(types[number], body)
  print(message.from .. ": " .. message.text)
end

-- Every frame. What is sent before the connection is ready goes out unciphered.
function NetSystem.Update()
  if greeted or not Client.NetManager.Instance.IsReady then return end
  greeted = true
  for _, text in ipairs({ "Hello", "Is anybody there?", "Only an echo" }) do
    NetSystem.Send(1001, { from = "Commander", text = text })
  end
end

-- 3 none, 4 connecting, 5 connected, 6 timed out. After a loss the rules decide when to connect again.
function NetSystem.OnNoticeNetState(state)
  print("Connection: " .. state)
  greeted = false
end

-- 0 none, 1 mobile, 2 local network.
function NetSystem.OnNoticeNetReachChange(network)
  print("Network: " .. network)
end

function NetSystem.HandlerHeartBeat(number, body)
  return true
end

-- Milliseconds.
function NetSystem.GetServerTime()
  return os.time() * 1000.0
end

function NetSystem.GetNetWorkDelay()
  return 0
end

function NetSystem.GetFormatUtcServerTime(format)
  return os.date("!%H:%M:%S")
end

GameConstant = {}

function GameConstant.GetServerID(account)
  return 1
end
