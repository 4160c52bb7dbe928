-- A player without patience: he swipes, pinches, jumps over the map, sends armies, opens panels and the editor of his city,
-- in any order. Each seed plays the same every time.
local Vec2, Vec3, Input, Frames = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input, Game.Frames
local world, home = Client.BigWorldManager.Instance, Vec2(555, 540)   -- a city and a tower stand there
local ours, drawn = 1000, tonumber(os.getenv("SEED") or "1")

-- From the first to the last number, or from 1 on. The animals of the map draw from math.random, and would change his evening.
local function random(first, last)
  if not last then first, last = 1, first end
  drawn = (drawn * 1103515245 + 12345) % (1 << 31)
  return first + (drawn >> 8) % (last - first + 1)
end

local function Place() return Vec3(home.x + random(-25, 25), 0, home.y + random(-25, 25)) end
local function Spot() return Vec2(random(0, 1919), random(0, 1079)) end

local function Swipe(fingers)
  local touches = {}
  for i = 1, fingers do
    local at = Spot()
    touches[i] = { id = Input.press(at), way = Vec2(random(-30, 30), random(-30, 30)), at = at }
  end
  for _ = 1, random(3, 15) do
    for _, touch in ipairs(touches) do
      touch.at = touch.at + touch.way
      Input.move(touch.id, touch.at)
    end
    Frames(1)
  end
  for _, touch in ipairs(touches) do Input.lift(touch.id) end
end

local plays = {
  function() Swipe(1) end,
  function() Swipe(2) end,
  function() world:MoveCameraToPosImmediate(Place(), random(12, 150)) end,
  function() world:MoveCameraToHeight(random(12, 150), nil, nil) end,
  function()
    ours = ours + 1
    local kind, place = random(1, 3), Place()
    world:SpwanArmyByFormat(ours, 1, 60, 0, kind, place, true, Vec2(1, 0), false)
    Frames(5)
    local goal = Place()
    Armies.March(ours, Vec2(goal.x, goal.z))
  end,
  function()
    local first = random(1001, math.max(1001, ours))
    if ours > 1001 and first < ours then Armies.Attack(first, ours, true) end
  end,
  function()
    local name = ({ "Shop", "Gifts" })[random(2)]
    UIManager.Open(name, function() end)
    Frames(random(5, 40))
    UIManager.Close(name)
  end,
  function()
    world:ChangeEditorModel(true, false)
    Frames(random(10, 40))
    world:ChangeEditorModel(false, false)
    world:SetCameraActive(true, true)
  end,
}

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  for _ = 1, 40 do
    plays[random(#plays)]()
    Frames(random(3, 20))
  end
  Client.SDKManager.Instance:QuitGame()
end)
