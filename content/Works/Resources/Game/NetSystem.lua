-- The game server: connects, sends and receives, and connects again after a loss.
local pb = require("pb")
local types = require("Game/Messages")

NetSystem = NetSystem or {
  host = nil, port = nil,   -- none while the game is offline
  isReal = false,           -- whether the host program has named a server
  attempts = 0,             -- attempts to connect since the last connection
  untilAttempt = 0,         -- seconds until the next attempt
  began = 0,                -- time at which the connection came to stand
  heard = 0,                -- time at which the server was last heard
  asked = nil,              -- time at which the server was asked for a sign of life
  marching = false,         -- whether the armies were sent on this connection
  time = os.time() * 1000.0,
  clock = Client.engine.Time.realNow(),   -- the device's clock when `time` was set
}

-- The time in seconds. A real server lives by the clock of the device, however fast the frames of a test pass.
local function Now() return NetSystem.isReal and os.time() or NetSystem.time / 1000 end

-- Connects to the server that the host program names as "HOST:PORT". A connection of the last login knows another
-- player, so it ends.
function NetSystem.Start()
  Client.NetManager.Instance:DisconnectServer(Client.DisconnectReason.Other)
  NetSystem.host, NetSystem.port = (os.getenv("GAME_SERVER") or ""):match("^(.+):(%d+)$")
  NetSystem.isReal = NetSystem.host ~= nil
  NetSystem.TryAgain()
end

-- Seconds after which a connection counts as steady. A server that is full or closed turns players away sooner, and is
-- asked again later each time.
local steady = 5

-- Called in every frame.
function NetSystem.Update(seconds)
  local clock = Client.engine.Time.realNow()   -- this clock goes on while the phone sleeps
  NetSystem.time, NetSystem.clock = NetSystem.time + (clock - NetSystem.clock) * 1000, clock
  local net = Client.NetManager.Instance
  local isReady = NetSystem.host and net.IsReady
  if not isReady then NetSystem.began, NetSystem.heard = Now(), Now() end   -- new connections begin without silence
  if not NetSystem.host then return end
  if not isReady then return NetSystem.Connect(net, seconds) end
  -- A steady connection that is lost is tried again at once.
  if Now() - NetSystem.began > steady then NetSystem.TryAgain() end
  if not NetSystem.marching then NetSystem.March() end   -- earlier messages would go out unciphered
  NetSystem.Listen(net)
end

-- Seconds until the next attempts to connect, after a first one at once. After the last the player hears of it, and
-- lets them begin anew.
local pauses, State = { 1, 2, 4, 8 }, Client.ENetworkState
local isUnderWay = { [State.Connecting] = true, [State.Connected] = true }   -- a connected line still exchanges keys

function NetSystem.Connect(net, seconds)
  NetSystem.untilAttempt = NetSystem.untilAttempt - seconds
  if NetSystem.untilAttempt > 0 or isUnderWay[net.State] then return end
  if NetSystem.attempts > #pauses then
    NetSystem.untilAttempt = math.huge
    return showConfirmDialog(NetSystem.TryAgain, "connectfail")
  end
  NetSystem.attempts = NetSystem.attempts + 1
  NetSystem.untilAttempt = pauses[NetSystem.attempts] or 1
  net:ConnectServer(NetSystem.host, math.tointeger(NetSystem.port))
end

function NetSystem.TryAgain() NetSystem.attempts, NetSystem.untilAttempt = 0, 0 end

-- A server that has been silent for 10 seconds is asked for a sign of life, and has as long to give one.
local sign, patience = 1000, 10

function NetSystem.Listen(net)
  local now = Now()
  if now - NetSystem.heard < patience then
    NetSystem.asked = nil
  elseif not NetSystem.asked then
    NetSystem.asked = now
    net:SendBytesMsg(sign, "")
  elseif now - NetSystem.asked > patience then
    net:DisconnectServer(Client.DisconnectReason.TimeOut)
  end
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
  [sign] = function() end,
  [1001] = function(march)
    print(string.format("The server sends %s to %d, %d", march.army, march.x, march.y))
  end,
}

function NetSystem.HandleMsg(number, body)
  NetSystem.heard = Now()
  local handler = handlers[number]
  if not handler then return print("The server sends an unknown message: " .. number) end
  handler(types[number] and pb.decode(types[number], body))
end

local states = { [3] = "none", [4] = "connecting", [5] = "connected", [6] = "timed out" }

function NetSystem.OnNoticeNetState(state)
  print("Connection: " .. states[state])
  NetSystem.marching = false
end

-- The device has another network: 0 is none, 1 mobile, 2 local. The connection belongs to the old one, so it ends.
function NetSystem.OnNoticeNetReachChange(network)
  print("Network: " .. network)
  NetSystem.TryAgain()
  Client.NetManager.Instance:DisconnectServer(Client.DisconnectReason.LocalCutOff)
end

-- The server's time in milliseconds. The sample's server tells none, so that of this device goes on from the start.
function NetSystem.GetServerTime()
  return NetSystem.time
end

function NetSystem.GetNetWorkDelay()
  return 0
end

local timeParts = { yyyy = "%Y", MM = "%m", dd = "%d", HH = "%H", mm = "%M", ss = "%S" }

function NetSystem.GetFormatUtcServerTime(format)   -- the format is such as "yyyy-MM-dd HH:mm:ss"
  local form = format:gsub("%%", "%%%%"):gsub("%a+", timeParts)
  return os.date("!" .. form, NetSystem.time // 1000)
end

GameConstant = GameConstant or {}

-- The number of the server on which a stored account plays; the login asks for it.
function GameConstant.GetServerID(account)
  return 1
end
