-- The server's side of the game.
NetSystem = {}

-- 3 none, 4 connecting, 5 connected, 6 timed out.
function NetSystem.OnNoticeNetState(state)
  print("Connection: " .. state)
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
