-- A level of the shooting game with its script. There is a talk, and the camera looks around the yard. Fingers lead
-- the scout to a launcher, a charge and a gate; then the battle goes on by itself until the walker is defeated:
--   ./run --step 0.05 --seconds 200 --script content/samples/shooter.lua
-- It prints the ids that the parts of a layout take, who is born and falls, the task, the events of the level's script
-- with each of their steps and the place of the camera, what the rules hear of them, and effects and sounds as they
-- begin.
-- It says among others, in this order:
--   Copied nest: Group 1003, Enemy 5001
--   Event 1 starts
--   The level is ready
--   Event 1 is over
--   The scout takes the launcher
--   The gate is open
--   The battle goes on by itself
--   The rules hear ShowBossInfo Walker
--   Event 3 is over
--   The level is won
--   The world is ready
local Vec2, Input = Client.engine.Vec2, Client.engine.Input
local Say, Frames = Game.Say, Game.Frames
local game = Client.Vorn.ShootingGame

Client.engine.Random.restart(1)   -- each run draws the same numbers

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

-- Tells what changes on the field.
local known = {}
local function WatchField()
  local characters = game.CharacterManager.Instance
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

-- Fingers on the stick, and on the fire button.
local function Walk(x, z)
  local stick, middle = Input.press(Vec2(300, 300)), Vec2(300, 300)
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
local function Fire(frames)
  local finger = Input.press(Vec2(1620, 300))
  Frames(frames)
  Input.lift(finger)
  Frames(1)
end
local function Finished(event)
  for _, id in ipairs(game.MapEventManager.Instance.completeEventList) do
    if id == event then return true end
  end
end

local function Play()
  Say("The level is ready")
  Await(function() return Finished(1) end)
  Walk(4, -6)
  Fire(2)
  Await(function() return Finished(11) end)
  Say("The scout takes the launcher: weapon %d", Level():GetWeaponidByIsCur(true))
  Walk(7, -3)
  Walk(8, 4)
  Fire(2)
  Await(function() return Finished(2) end)
  Say("The gate is open")
  Level():ChangeAutoBattle()
  Say("The battle goes on by itself")
end

local function Report()
  for _, weapon in ipairs(Level():GetLevelDamageInfo()) do
    Say("Weapon %d dealt %d in %d hits", weapon.weaponid, weapon.totalDamage, weapon.damageCount)
  end
end

Client.TaskManager.CreateTask(function()
  Await(function() return World.ready end)
  TellLayout()
  local ready, left
  Shooter.Enter(1, function() ready = true end)
  Await(function() return ready end)
  Frames(2)
  Shooter.left = function() left = true end
  Shooter.steps[12] = function()
    Say("The level is won")
    Report()
    Level():EndLevel()
  end
  Shooter.news[9] = function(kind)
    Say("The level is lost: %d", kind)
    Report()
    Level():EndLevel()
  end
  Client.TaskManager.CreateTask(function()
    while not left do
      frame = frame + 1
      if Level() then
        WatchField()
        WatchTask()
        WatchScript()
        WatchEffects()
      end
      Frames(1)
    end
    World.Open()
    Await(function() return World.ready end)
    Client.SDKManager.Instance:QuitGame()
  end)
  Play()
end)
