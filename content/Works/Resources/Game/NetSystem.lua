-- The server's side of the game.
local pb = require("pb")
local types = require("Game/Messages")

NetSystem = {}

local marching = false

-- The host names the server as "HOST:PORT". Without one the game runs offline.
function NetSystem.Connect()
  local host, port = (os.getenv("GAME_SERVER") or ""):match("^(.+):(%d+)$")
  if host then Client.NetManager.Instance:ConnectServer(host, math.tointeger(port)) end
end

function NetSystem.Send(number, message)
  Client.NetManager.Instance:SendBytesMsg(number, pb.encode(types[number], message))
end

function NetSystem.HandleMsg(number, body)
  local march = pb.decode(types[number], body)
  print(string.format("The server sends %s to %d, %d", march.army, march.x, march.y))
end

-- Every frame. What is sent before the connection is ready goes out unciphered.
function NetSystem.Update()
  if marching or not Client.NetManager.Instance.IsReady then return end
  marching = true
  for i, army in ipairs({ "Archers", "Riders", "Scouts" }) do
    NetSystem.Send(1001, { army = army, x = 10 * i, y = 5 })
  end
end

-- 3 none, 4 connecting, 5 connected, 6 timed out. After a loss the rules decide when to connect again.
function NetSystem.OnNoticeNetState(state)
  print("Connection: " .. state)
  marching = false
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
