-- The road into the game.
Game = { texts = {} }

local waiting = {}   -- functions for the next frame

-- Changing states has to wait until the client has finished what it is doing.
local function NextFrame(action)
  table.insert(waiting, action)
end

function Game.Update(seconds)
  local actions = waiting
  waiting = {}
  for _, action in ipairs(actions) do action() end
  NetSystem.Update()
  ContentCheck.Update()
  Parade.Update(seconds)
end

function Game.SetLanguageType()
  Game.texts = require("language_en")
end

-- The client has entered a state: 1 is the login, 2 the game.
function Game.ChangeFsmState(state)
  if state == 1 then
    NextFrame(ContentCheck.Start)
  elseif state == 2 then
    NetSystem.Connect()
    Client.TestHotFixAvalible.Instance:Test()
    print(Game.texts.hello)
    Parade.Start()
  end
end

function Game.ExitLoginState() end

function Game.HandleEvent(id, values)
  print("Event " .. id)
end

FsmSystem = {}

function FsmSystem.GetCurStateName()
  return "FsmGame"
end
