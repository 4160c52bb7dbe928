-- The road into the game.
Game = { texts = {} }

local waiting = {}   -- actions with the seconds left

-- Runs an action later, at the earliest in the next frame. Changing states has to wait until the client
-- has finished what it is doing.
function Game.After(seconds, action)
  table.insert(waiting, { left = seconds, action = action })
end

function Game.Update(seconds)
  local timers = waiting
  waiting = {}
  for _, timer in ipairs(timers) do
    timer.left = timer.left - seconds
    if timer.left <= 0 then timer.action() else table.insert(waiting, timer) end
  end
  NetSystem.Update(seconds)
  ContentCheck.Update()
  Parade.Update(seconds)
end

function Game.SetLanguageType()
  Game.texts = require("language_en")
end

-- The client has entered a state: 1 is the login, 2 the game.
function Game.ChangeFsmState(state)
  if state == 1 then
    Client.SDKManager.Instance:Login()   -- answers with an event
  elseif state == 2 then
    ContentCheck.Close()
    NetSystem.Start()
    Client.TestHotFixAvalible.Instance:Test()
    Client.GameBattery.Instance:Start()   -- saves power when nobody plays
    print(Game.texts.hello)
    Parade.Start()
    Chat.Start()
  end
end

function Game.ExitLoginState() end

function Game.HandleEvent(id, values)
  if id == Client.LuaEventKey.OnLoginReturn then
    Game.After(0, ContentCheck.Start)
  elseif id == Client.LuaEventKey.OnLoginFail then
    print("The login has failed")
  else
    print("Event " .. id)
  end
end

FsmSystem = {}

function FsmSystem.GetCurStateName()
  return "FsmGame"
end
