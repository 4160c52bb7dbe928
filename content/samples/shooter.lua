-- A level of the shooting game with its script. There is a talk, and the camera looks around the yard. Fingers aim
-- the scout's skills, take the first gift, and lead him to a launcher, a charge and a gate; then the battle goes on by
-- itself until the walker, who fights back with skills of his own, is defeated:
--   ./run --step 0.05 --seconds 200 --script content/samples/shooter.lua
-- It prints the ids that the parts of a layout take, the task, the events of the level's script with each of their
-- steps and the place of the camera, what the rules hear of them, effects and sounds as they begin, and what
-- `Game/ShooterReport.lua` tells: casts, hits, drops, points and experience, and the damage by source.
-- It says among others, in this order:
--   Copied nest: Group 1003, Enemy 5001
--   Event 1 starts
--   The level is ready
--   Event 1 is over
--   Scout 5 uses skill 100101
--   Gifts: 300201
--   Scout 5 uses skill 100002
--   The scout takes the launcher
--   The gate is open
--   The battle goes on by itself
--   The rules hear ShowBossInfo Walker
--   Event 3 is over
--   uses skill 911101
--   The level is won
--   Buff 300201 dealt
--   The world is ready
require("Game/ShooterReport")
local Vec2, Input = Client.engine.Vec2, Client.engine.Input
local Say, Frames, Drag, Tap = Game.Say, Game.Frames, Game.Drag, Game.Tap
local game = Client.Vorn.ShootingGame

local function Await(condition)
  while not condition() do Frames(1) end
end
local function Level() return game.ShootGameManager.InstanceIfAlive() end

local steps, notices = {}, {}
for name, number in pairs(game.EMapEventDoType) do steps[number] = name end
for _, name in ipairs { "Talk", "ShowProgressBar", "GetWeapon", "GameSuccess", "ShowClickArea", "GetItem", "ShowWeaponInfo",
                        "ShootUpdateAutoBattle", "ShowBossInfo", "CloseBossInfo", "ChangeMainPanel", "EnterCollider" } do
  notices[game.ShootingGameEventKey[name]] = name
end

-- How designers lay a level out: each part of a scene takes an id, and keeps the one that it brings when that is free.
local function TellLayout()
  local scenes, there = Client.GameSceneManager.Instance, false
  scenes:LoadAdditionScene("scenes/shooter_layout", true, function() there = true end)
  Await(function() return there end)
  for _, place in ipairs { "Gate", "Nest", "Copied nest", "Ambush" } do
    local object, ids = Client.engine.SceneObject.find(place), {}
    for _, part in ipairs { "Group", "View", "Obstacle", "Collider", "Enemy" } do
      local component = object:component("Shoot" .. part)
      if component then ids[#ids + 1] = part .. " " .. component[part .. "Id"] end
    end
    Say("%s: %s", place, table.concat(ids, ", "))
  end
  scenes:UnLoadScene("scenes/shooter_layout")
end

local task = ""
local function WatchTask()
  local now = Level():GetCurTaskInfo()
  local text = now and string.format("Task %d: %d of %d", now.TaskInfo.id, now.progress, now.TaskInfo.taskLimit) or ""
  if text ~= task and text ~= "" then Say(text) end
  task = text
end

-- The script, and where the camera is at each of its steps.
local done, over = {}, 0
local function WatchScript()
  local script = game.MapEventManager.Instance
  for id, event in pairs(script.runEventDict) do
    for number, node in ipairs(event.model.nodes) do
      local key = id .. "." .. number
      if node.isComplete and not done[key] then
        local camera = game.ShootCameraManager.Instance:GetCurCamera():transform():position()
        Say("  %s %s; the camera is at %.1f, %.1f, %.1f", key, steps[node.doEvent], camera.x, camera.y, camera.z)
      end
      done[key] = node.isComplete
    end
  end
  for number = over + 1, #script.completeEventList do Say("Event %d is over", script.completeEventList[number]) end
  over = #script.completeEventList
end
Shooter.news[15] = function(event) Say("Event %d starts", event) end
local answer = World.events[Client.LuaEventKey.ShootingGameEvent]
World.events[Client.LuaEventKey.ShootingGameEvent] = function(key, node, ...)
  local values = table.pack(...)
  for i = 1, values.n do
    local value = values[i]
    values[i] = type(value) == "table" and string.format("(%g %g %g)", value.x, value.y, value.z or 0) or tostring(value)
  end
  Say("  The rules hear %s %s", notices[key], table.concat(values, ", "))
  answer(key, node, ...)
end

-- Effects and sounds. A burst of the same ones is told once.
local frame, latest = 0, {}
local function Tell(kind, name)
  if frame - (latest[name] or -100) > 20 then Say("  %s %s", kind, name) end
  latest[name] = frame
end
Client.engine.Sounds.listen(function(event)
  if Level() and event.starts then Tell("Sound", event.clip) end
end)
local newest = 0
local function WatchEffects()
  local last = newest
  for _, effects in pairs(game.ShootEffectManager.Instance.effects) do
    for _, effect in ipairs(effects) do
      if effect.effectId > last then Tell("Effect", effect.Path) end
      newest = math.max(newest, effect.effectId)
    end
  end
end

-- Fingers on the stick, and on buttons: the parts of the panel.
local function Part(number) return Game.PlaceOf(UIManager.Root("Shooter").UiManifestDic[number].component) end
local function Walk(x, z)
  local middle = Part(1)
  local stick = Input.press(middle)
  while Level() do
    local place = Level():GetPlayer().transform:position()
    local way = Vec2(x - place.x, z - place.z)
    local length = math.sqrt(way.x * way.x + way.y * way.y)
    if length < 0.3 then break end
    Input.move(stick, middle + way * (100 / length))
    Frames(1)
  end
  Input.lift(stick)
  Frames(2)
end
local function Fire()
  Await(function() return not Shooter.offer end)
  Tap(Part(2))
end
local function PickGifts()   -- takes the first of three gifts
  while Level() do
    if Shooter.offer and UIManager.Root("Gifts") then
      Frames(2)
      Say("The player picks a gift")
      Tap(Game.PlaceOf(UIManager.Root("Gifts").UiManifestDic[1].component))
    end
    Frames(1)
  end
end

-- Fingers on the skill buttons. The nearest enemy, and where the screen shows a place.
local function Button(number) return Part(4 + number) end
local function OnScreen(place)
  local point = game.ShootCameraManager.Instance:GetCurCamera():worldToScreen(place)
  return Vec2(point.x, point.y)
end
local function Enemy()
  local player, least, near = Level():GetPlayer().transform:position(), 144, nil
  Await(function()
    for _, one in ipairs(game.CharacterManager.Instance.enemysChars) do
      local place = one.transform:position()
      local x, z = place.x - player.x, place.z - player.z
      if not one.IsDead and x * x + z * z < least then least, near = x * x + z * z, place end
    end
    return near
  end)
  return near
end
-- A hero who has just used a skill rests for a moment, so the finger may have to try again.
local function Use(number, text, act)
  Say(text)
  local ready = Level():GetActiveSkillDataByIndex(number - 1)
  repeat
    Await(function() return not Shooter.offer end)
    act()
  until Level():GetActiveSkillDataByIndex(number - 1) ~= ready
end
local function AimSkills()
  for i, text in ipairs { "An area is aimed at", "A direction", "An enemy" } do
    Use(i + 1, text, function() Drag(Button(i + 1), OnScreen(Enemy())) end)
  end
  Use(5, "This skill wants a tap alone", function() Tap(Button(5)) end)
  Use(1, "A tower is put up: a tap on its button, then one on the ground", function()
    Tap(Button(1))
    Tap(OnScreen(Level():GetPlayer().transform:position() + Client.engine.Vec3(3, 0, 2)))
  end)
end

local function Finished(event)
  for _, id in ipairs(game.MapEventManager.Instance.completeEventList) do
    if id == event then return true end
  end
end

local function Play()
  Say("The level is ready")
  Await(function() return Finished(1) end)
  AimSkills()
  Say("The scout gathers what the beetles have left")
  Walk(0, -5)
  Walk(4, -6)
  Fire()
  Await(function() return Finished(11) end)
  Say("The scout takes the launcher: weapon %d", Level():GetWeaponidByIsCur(true))
  Walk(7, -3)
  Walk(8, 4)
  Fire()
  Await(function() return Finished(2) end)
  Say("The gate is open")
  Level():ChangeAutoBattle()
  Say("The battle goes on by itself")
end

Client.TaskManager.CreateTask(function()
  Await(function() return World.ready end)
  TellLayout()
  local ready, left
  Shooter.Enter(11, function()
    Client.engine.Random.restart(1)   -- each run draws the same numbers
    ready = true
  end)
  Await(function() return ready end)
  Frames(2)
  Shooter.left = function()
    left = true
    World.Open()
  end
  Shooter.ended = ShooterReport.Finish
  Client.TaskManager.CreateTask(function()
    while not left do
      frame = frame + 1
      if Level() then
        ShooterReport.Watch()
        WatchTask()
        WatchScript()
        WatchEffects()
      end
      Frames(1)
    end
    Await(function() return World.ready end)
    Client.SDKManager.Instance:QuitGame()
  end)
  Client.TaskManager.CreateTask(PickGifts)
  Play()
end)
