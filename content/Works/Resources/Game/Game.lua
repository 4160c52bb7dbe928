-- Leads into the game. Like every module this one keeps what it had when it runs again, with changes of yours.
Game = Game or { texts = {} }

local states = Client.Vorn.Fsm

-- Runs an action later. Changing states has to wait until the client has finished what it is doing.
function Game.After(seconds, action)
  Client.TimerSystem.Instance:DelaySeconds(seconds, action)
end

-- Waits for tasks of Client.TaskManager, which yield meanwhile.
function Game.Frames(count)
  for _ = 1, count do coroutine.yield() end
end
function Game.Seconds(count)
  for _ = 1, count do coroutine.yield(Client.TaskManager.WaitOneSecond) end
  local isOver = count % 1 == 0   -- a part of a second may be left
  if not isOver then Game.After(count % 1, function() isOver = true end) end
  while not isOver do coroutine.yield() end
end
function Game.Show(path, place)   -- places a copy of a model
  local model = Client.ResActor()
  model:LoadRes(path)
  while not model.isValid do Game.Frames(1) end
  model.Root:setPosition(place)
  Client.ShadowMananger.StillSceneChanged()   -- else the model's shadow comes only when the camera moves
  return model
end
function Game.Spot(x, y)   -- a place on the screen, whose sides are 1 long
  local settings = Client.GameSettings
  return Client.engine.Vec2(x * settings.GetScreenWidth(), y * settings.GetScreenHeight())
end
function Game.PlaceOf(part)   -- where a part of a panel lies on the screen
  local place = part:transform():position()
  return Client.engine.Vec2(place.x, place.y)
end
function Game.Tap(place)   -- plays a finger that taps
  local finger = Client.engine.Input.press(place)
  Game.Frames(2)
  Client.engine.Input.lift(finger)
  Game.Frames(2)
end
function Game.Drag(from, to, action)   -- plays a finger that drags for 20 frames, calls the action, and lifts
  local fingers = Client.engine.Input
  local finger = fingers.press(from)
  Game.Frames(2)
  for step = 1, 20 do
    fingers.move(finger, from + (to - from) * (step / 20))
    Game.Frames(1)
  end
  if action then action() end
  fingers.lift(finger)
  Game.Frames(2)
end
function Game.Say(...)   -- prints a line, and shows it on the screen unless it is part of a table
  local text = string.format(...)
  print(text)
  if not text:find("^    ") then UIManager.TellNews(text:match("^%s*(.*)")) end
end

-- Tells the author of a plan that is drawn with letters which of them mean nothing, each where it comes first. The module is
-- the one in which the plan stands.
function Game.CheckPlan(module, plan, means, remedy)
  local told = {}
  for number, row in ipairs(plan) do
    for letter in row:gmatch(utf8.charpattern) do
      if not told[letter] and (#letter > 1 or not means(letter)) then
        local text = Client.LuaManager.Instance:CustomLoaderMethod(module)
        local _, above = text:sub(1, text:find(row, 1, true) or 0):gsub("\n", "")
        Client.Logger.TellSlip(string.format('%s:%d: "%s" in row %d of the plan means nothing, and nothing stands there: %s',
          module, above + 1, letter, number, remedy))
        told[letter] = true
      end
    end
  end
end

function Game.Update(seconds)
  NetSystem.Update(seconds)
  ContentCheck.Update()
  Parade.Update(seconds)
  World.Update(seconds)
  Shooter.Update()
  UIManager.TurnSails()
end

function Game.SetLanguageType()
  Game.texts = require("language_en")
end

-- Shows the opening video, once on each device. It leads to the login again, which starts new rules.
function Game.ShowVideo()
  states.FsmCGVideo.VideoIsShow()
  states.FsmManager.Instance:ChangeState(states.EFsmStateType.CGVideo)
  Client.LuaManager.Instance:DestoryLua(false)
end

-- The client has entered a state: 1 is the login, 2 the game.
function Game.ChangeFsmState(state)
  if state == 1 then
    if states.FsmCGVideo.NeedShowPlayVideo() then
      Game.After(-1, Game.ShowVideo)   -- runs in this frame still, since these rules end with it
    else
      Client.SDKManager.Instance:Login()   -- the answer comes as an event
    end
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

local names = {}   -- names of events, by their numbers
for name, id in pairs(Client.LuaEventKey) do names[id] = name end

-- Whether the player is still at the login: the publisher may answer it twice, also with a failure first.
local function IsAtLogin()
  return states.FsmManager.Instance.RunStateType == states.EFsmStateType.Login and not ContentCheck.request
end

function Game.HandleEvent(id, values)
  if id == Client.LuaEventKey.OnLoginReturn then
    local isNewAccount = values[1]
    Game.After(0, function()
      if isNewAccount or IsAtLogin() then ContentCheck.Start() end
    end)
  elseif id == Client.LuaEventKey.OnLoginFail then
    showConfirmDialog(function()
      if IsAtLogin() then Client.SDKManager.Instance:Login() end
    end, "loginfail")
  elseif id == Client.LuaEventKey.InitAllMapLoaded then
    World.Ready()
  elseif id == Client.LuaEventKey.OnOrientationChange then
    UIManager.FitScreen()
  else
    -- Events that bring only texts come here first.
    local answer = rawget(Chat.events, id) or World.events[id]
    if answer then answer(table.unpack(values)) else print("Event " .. (names[id] or id)) end
  end
end

-- Names the state of the game. While that is "FsmLoading", slow frames don't count against the device.
FsmSystem = FsmSystem or {}

function FsmSystem.GetCurStateName()
  return "FsmGame"
end
