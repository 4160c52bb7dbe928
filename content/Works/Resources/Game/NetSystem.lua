-- The game server: connects, sends and receives, and connects again after a loss.
local pb = require("pb")
local types = require("Game/Messages")

NetSystem = NetSystem or {
  host = nil, port = nil,   -- none while the game is offline
  untilAttempt = 0,         -- seconds
  marching = false,         -- this connection's armies are sent
  time = os.time() * 1000.0,
}

-- The host program names the server as "HOST:PORT". A connection of the last login knows another player.
function NetSystem.Start()
  Client.NetManager.Instance:DisconnectServer(Client.DisconnectReason.Other)
  NetSystem.host, NetSystem.port = (os.getenv("GAME_SERVER") or ""):match("^(.+):(%d+)$")
end

-- Every frame.
function NetSystem.Update(seconds)
  NetSystem.time = NetSystem.time + seconds * 1000
  if not NetSystem.host then return end
  local net = Client.NetManager.Instance
  if net.IsReady then   -- what is sent before goes out unciphered
    if not NetSystem.marching then NetSystem.March() end
    return
  end
  NetSystem.untilAttempt = NetSystem.untilAttempt - seconds
  if NetSystem.untilAttempt > 0 then return end
  NetSystem.untilAttempt = 5
  net:ConnectServer(NetSystem.host, math.tointeger(NetSystem.port))   -- does nothing while an attempt is under way
end

function NetSystem.March()
  NetSystem.marching = true
  for i, army in ipairs({ "Archers", "Riders", "Scouts" }) do
    NetSystem.Send(1001, { army = army, x = 10 * i, y = 5 })
  end
end

function NetSystem.Send(number, message)
  Client.NetManager.Instance:SendBytesMsg(number, pb.encode(types[number], message))
end

-- What each message of the server does, by its number.
local handlers = {
  [1001] = function(march)
    print(string.format("The server sends %s to %d, %d", march.army, march.x, march.y))
  end,
}

function NetSystem.HandleMsg(number, body)
  local handler = handlers[number]
  if not handler then return print("The server sends an unknown message: " .. number) end
  handler(pb.decode(types[number], body))
end

local states = { [3] = "none", [4] = "connecting", [5] = "connected", [6] = "timed out" }

function NetSystem.OnNoticeNetState(state)
  print("Connection: " .. states[state])
  NetSystem.marching = false
end

-- 0 none, 1 mobile, 2 local network. The connection belongs to the old one.
function NetSystem.OnNoticeNetReachChange(network)
  print("Network: " .. network)
  Client.NetManager.Instance:DisconnectServer(Client.DisconnectReason.LocalCutOff)
end

-- Milliseconds. The sample's server tells no time: that of this device's clock at the start goes on.
function NetSystem.GetServerTime()
  return NetSystem.time
end

function NetSystem.GetNetWorkDelay()
  return 0
end

local timeParts = { yyyy = "%Y", MM = "%m", dd = "%d", HH = "%H", mm = "%M", ss = "%S" }

function NetSystem.GetFormatUtcServerTime(format)   -- such as "yyyy-MM-dd HH:mm:ss"
  local form = format:gsub("%%", "%%%%"):gsub("%a+", timeParts)
  return os.date("!" .. form, NetSystem.time // 1000)
end

GameConstant = GameConstant or {}

-- The server that a stored account plays on; it is asked for at the login.
function GameConstant.GetServerID(account)
  return 1
end
