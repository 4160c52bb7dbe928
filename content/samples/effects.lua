-- A campfire is lit part by part, and the smoke of ten chimneys becomes one until the camera climbs:
--   ./run --step 0.05 --script content/samples/effects.lua
-- It says among others, in this order:
--   A campfire is lit
--   burn: sparks
--   burn: sparks, smoke, flames
--   It is out
--   10 chimneys draw their smoke
--   1 system draws the smoke of all
--   10 chimneys draw their smoke
local Vec3 = Client.engine.Vec3
local Say, Frames = Game.Say, Game.Frames

local function Campfire(place)
  local effects = Client.EffectMngr.Instance
  local fire = effects:SpawnEffectActor("models/effects/campfire")
  fire.transAgent.position = place
  fire:Enable()
  Say("A campfire is lit")
  while not fire.isValid do Frames(1) end
  local before
  for _ = 1, 10 do
    local burning = {}
    for _, part in ipairs { "sparks", "smoke", "flames" } do
      local object = fire.Root:find(part):object()
      if object:active() and object:component("Emitter"):isPlaying() then table.insert(burning, part) end
    end
    local now = table.concat(burning, ", ")
    if now ~= before and now ~= "" then Say("  Now burn: %s", now) end
    before = now
    Frames(1)
  end
  effects:Retrieve(fire)   -- into the pool
  Say("It is out")
end

-- Ten houses in two rows.
local function Chimneys(home)
  local chimneys = {}
  for i = 0, 9 do
    local smoke = Client.ResActor()
    smoke:Start()
    smoke:LoadRes("models/effects/chimney_smoke")
    while not smoke.isValid do Frames(1) end
    smoke.Root:setPosition(home + Vec3(i % 5 * 0.5 - 1, 1, i // 5))
    table.insert(chimneys, smoke)
  end
  return chimneys
end

local function Look(chimneys)
  local count = 0
  for _, smoke in ipairs(chimneys) do
    if smoke.Root:object():component("ParticleRenderer"):enabled() then count = count + 1 end
  end
  if count > 0 then return Say("  %d chimneys draw their smoke", count) end
  local batch = Client.engine.SceneObject.find("ParticleBatchRoot"):transform():child(0):object()
  Say("  1 system draws the smoke of all, %d puffs", batch:component("Emitter"):count())
end

local function Climb()
  local there = false
  local camera = Client.CameraManager.Instance:GetCurCameraController()
  camera:SetTargetHeight(25, function() there = true end, nil)
  while not there do Frames(1) end
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  coroutine.yield(Client.TaskManager.WaitOneSecond)   -- until the rest of the sample is silent
  coroutine.yield(Client.TaskManager.WaitOneSecond)
  local home = GetPlayerPos()
  home = Vec3(home.x, 0, home.y)
  Campfire(home)

  Say("Ten chimneys smoke")
  local chimneys = Chimneys(home)
  Look(chimneys)
  local batches = Client.ParticleBatchManager.Instance
  for _, smoke in ipairs(chimneys) do
    batches:RegisterParticle("chimney smoke", smoke.Root:object():component("Emitter"))
  end
  Frames(60)
  Look(chimneys)
  Say("The camera climbs")
  Climb()
  Look(chimneys)
  Client.SDKManager.Instance:QuitGame()
end)
