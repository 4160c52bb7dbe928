-- A level of the shooting game. Fingers steer the scout and fire, then the battle goes on by itself:
--   ./run --step 0.05 --seconds 60 --script content/samples/shooter.lua
-- It prints who is born and falls, and how the task goes on. It says among others, in this order:
--   The level is ready
--   The scout has walked to
--   Task 1: 2 of 3
--   The battle goes on by itself
local Vec2, Input = Client.engine.Vec2, Client.engine.Input
local Say, Frames = Game.Say, Game.Frames
local game = Client.Vorn.ShootingGame

Client.engine.Random.restart(1)   -- each run draws the same numbers

local function Await(condition)
  while not condition() do Frames(1) end
end

-- Tells what changes on the field.
local known = {}
local function Watch()
  local characters = game.CharacterManager.Instance
  local alive = {}
  for _, side in ipairs { characters.ourChars, characters.enemysChars } do
    for _, one in ipairs(side) do
      local id, name = one.chaId, one.characterInfo.name
      if not known[id] then Say("%s %d is born", name, id) end
      if one.IsDead and known[id] ~= "dead" then Say("%s %d falls", name, id) end
      known[id] = one.IsDead and "dead" or name
    end
  end
end

local task = ""
local function WatchTask()
  local now = game.ShootGameManager.Instance:GetCurTaskInfo()
  local text = now and string.format("Task %d: %d of %d", now.TaskInfo.id, now.progress, now.TaskInfo.taskLimit) or ""
  if text ~= task and text ~= "" then Say(text) end
  task = text
end

local function Play()
  local level = game.ShootGameManager.Instance
  Say("The level is ready")
  local stick = Input.press(Vec2(300, 300))
  Input.move(stick, Vec2(300, 420))
  Frames(15)
  Input.lift(stick)
  local place = level:GetPlayer().transform:position()
  Say("The scout has walked to %.1f, %.1f", place.x, place.z)

  local fire = Input.press(Vec2(1620, 300))
  Frames(60)
  Input.lift(fire)
  Say("The scout has %d bullets left", level:GetBulletNumByIsCur(true))
  level:ChangeAutoBattle()
  Say("The battle goes on by itself")
end

local function Report()
  for _, weapon in ipairs(game.ShootGameManager.Instance:GetLevelDamageInfo()) do
    Say("Weapon %d dealt %d in %d hits", weapon.weaponid, weapon.totalDamage, weapon.damageCount)
  end
end

Client.TaskManager.CreateTask(function()
  Await(function() return World.ready end)
  local ready, left
  Shooter.Enter(1, function() ready = true end)
  Await(function() return ready end)
  Frames(2)
  Shooter.left = function() left = true end
  Shooter.steps[12] = function()
    Say("The level is won")
    Report()
    game.ShootGameManager.Instance:EndLevel()
  end
  Shooter.news[9] = function(kind)
    Say("The level is lost: %d", kind)
    Report()
    game.ShootGameManager.Instance:EndLevel()
  end
  Client.TaskManager.CreateTask(function()
    while not left do
      Watch()
      WatchTask()
      Frames(1)
    end
    World.Open()
  end)
  Play()
end)
