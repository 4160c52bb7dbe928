-- Music changes, and a voice speaks over it. Soldiers fight and die, a banner swings, and the smoke of ten
-- chimneys becomes one until the camera climbs:
--   ./run --step 0.05 --script content/samples/stage.lua
-- It says among others, in this order:
--   Music begins
--   Somebody speaks
--   volume is 0.2
--   Nobody speaks
--   volume is 1.0
--   4 seconds of the music are left
--   Five soldiers idle
--   Soldier 5 strikes
--   shows sparks, dust, flash
--   Soldier 5 is gone
--   A banner is carried to the left
--   hangs 0.7
--   A wind rises
--   hangs 1.9
--   10 chimneys draw their smoke
--   1 system draws the smoke of all
--   10 chimneys draw their smoke
local Vec3, Layer = Client.engine.Vec3, Client.EAudioLayer
local Say, Frames, Seconds, Show = Game.Say, Game.Frames, Game.Seconds, Game.Show
local mixer = "audio/mixer/master"

local function MusicVolume()
  local music = Client.engine.SceneObject.find("[AudioManager]/Music")
  Say("  The music's volume is %.1f", music:component("AudioSource"):loudness())
end

local function Music()
  local sounds = Client.AudioManager.Instance
  Say("Music begins")
  sounds:SetLayerMixerGroup(Layer.Music, mixer, "Music")
  sounds:PlayMusic("audio/day", true, nil)
  Seconds(4)
  Say("It changes, and tells when it is about to end")
  sounds:PlayMusic("audio/battle", false, function() Say("  4 seconds of the music are left") end)
  Seconds(5)

  -- The client tells when voices begin and end, and the mixer makes room for them.
  World.events[Client.LuaEventKey.OnPlayAudioLayer] = function(layer, speaks)
    Say(speaks and "  Somebody speaks" or "  Nobody speaks any more")
    sounds:ChangeMixerSnapshot(mixer, speaks and "Voice" or "Normal", 0.5)
  end
  Say("A voice speaks over the music")
  sounds:PlayVoice("audio/welcome")
  Seconds(2)
  MusicVolume()
  Seconds(3)
  MusicVolume()
  Seconds(1)   -- by then the music is near its end
end

-- What of an effect is there by now: its parts start over some frames.
local function Parts(effect)
  local names = {}
  for i = 0, effect.Root:childCount() - 1 do
    local part = effect.Root:child(i):object()
    if part:active() then table.insert(names, part:name()) end
  end
  return table.concat(names, ", ")
end

local function LineUp(home)
  local row = {}
  for i = 1, 5 do
    local model = Show("models/prefabs/role_1", home + Vec3(0.8 * (i - 3), 0, 0))
    local role = model.Root:object():component("BakeRoleController")
    role:Init(1, 0)
    role:InitRoleAnim(Client.TransAgent())
    role:Idle(true, true)
    row[i] = { role = role, model = model }
  end
  return row
end

local function Soldiers(row)
  local effects = Client.EffectMngr.Instance
  Say("Five soldiers idle")
  Seconds(1)

  for i, one in ipairs(row) do
    Say("Soldier %d strikes", i)
    local place = one.model.Root:position()
    one.role:Attack()
    effects:PlaySound("audio/sword", false, 0, place)
    one.blow = effects:SpawnEffectActor("models/effects/blow")
    one.blow.transAgent.position = place
    one.blow:Enable()
    Frames(10)
    Say("  The blow shows %s", Parts(one.blow))
  end

  local left = #row
  for i, one in ipairs(row) do
    one.role:Death(function()
      Say("  Soldier %d is gone", i)
      effects:Retrieve(one.blow)   -- puts the effect back into its pool
      one.model:Destroy()
      left = left - 1
    end)
  end
  Say("They die")
  while left > 0 do Frames(1) end
end

-- Spring bones move the cloth, which never goes through the pole.
local function Banner(home)
  Client.BigWorldManager.Instance:MoveCameraToPosImmediate(home + Vec3(-2, 0, 2.5), 28)
  local banner = Show("models/prefabs/banner", home)
  local hem = banner.Root:find("arm/cloth/middle/hem")   -- the lowest bone of the cloth
  local function Carry(speed)
    for _ = 1, 40 do
      banner.Root:setPosition(banner.Root:position() + Vec3(speed, 0, 0))
      Frames(1)
    end
    local way = hem:position() - banner.Root:position()
    Say("  The hem hangs %.2f beside the pole, %.2f high", way.x, way.y)
  end
  Say("A banner is carried to the left")
  Carry(-0.1)
  Say("A wind rises")
  local cloth = banner.Root:object():component("DynamicBoneJob")
  cloth.Force = Vec3(0.05, -0.01, 0)
  cloth:setEnabled(false)   -- the cloth reads its settings when it is switched on
  cloth:setEnabled(true)
  Carry(0)
  banner:Destroy()
end

local function LookAtSmoke(chimneys)
  local count = 0
  for _, smoke in ipairs(chimneys) do
    if smoke.Root:object():component("ParticleRenderer"):enabled() then count = count + 1 end
  end
  if count > 0 then return Say("  %d chimneys draw their smoke", count) end
  local batch = Client.engine.SceneObject.find("ParticleBatchRoot"):transform():child(0):object()
  Say("  1 system draws the smoke of all, %d puffs", batch:component("Emitter"):count())
end

local function Chimneys(home)
  local chimneys, batches = {}, Client.ParticleBatchManager.Instance
  Client.BigWorldManager.Instance:MoveCameraToPosImmediate(home, 12)
  for i = 0, 9 do   -- ten small houses in two rows
    local place = home + Vec3(i % 5 * 0.8 - 1.6, 0, i // 5 - 1)
    Show("models/prefabs/house_a", place).Root:setLocalScale(Vec3(0.3, 0.3, 0.3))
    table.insert(chimneys, Show("models/effects/chimney_smoke", place + Vec3(0, 0.4, 0)))
  end
  Say("Ten chimneys smoke")
  LookAtSmoke(chimneys)
  for _, smoke in ipairs(chimneys) do
    batches:RegisterParticle("chimney smoke", smoke.Root:object():component("Emitter"))
  end
  Frames(60)
  LookAtSmoke(chimneys)

  Say("The camera climbs")
  local there = false
  Client.BigWorldManager.Instance:MoveCameraToHeight(25, function() there = true end, nil)
  while not there do Frames(1) end
  LookAtSmoke(chimneys)
  Seconds(1)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local home = GetPlayerPos()
  home = Vec3(home.x, 0, home.y)
  local row = LineUp(home)   -- the soldiers who listen
  Music()
  Soldiers(row)
  Banner(home)
  Chimneys(home)
  Client.SDKManager.Instance:QuitGame()
end)
