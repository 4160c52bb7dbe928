-- Music starts and changes, a voice speaks over it, and a battle is heard:
--   ./run --step 0.05 --script content/samples/sound.lua
-- It says among others, in this order:
--   day starts from Music
--   battle starts
--   Somebody speaks
--   volume is 0.2
--   Nobody speaks
--   volume is 1.0
--   march starts
--   sword starts
--   march stops
local Vec3, Layer, Group = Client.engine.Vec3, Client.EAudioLayer, Client.AudioGroup
local mixer = "audio/mixer/master"
local sounds = Client.AudioManager.Instance
local time = 0   -- seconds
local Say = Game.Say

local function Seconds(count)
  for _ = 1, count do
    coroutine.yield(Client.TaskManager.WaitOneSecond)
    time = time + 1
  end
end

-- Every sound, as it starts and stops.
Client.engine.Sounds.listen(function(event)
  Say("  %2d s: %s %s from %s at %.0f, %.0f %s", time, event.clip,
    event.starts and "starts" or "stops", event.source, event.place.x, event.place.z, event.group)
end)

local function MusicVolume()
  local music = Client.engine.SceneObject.find("[AudioManager]/Music")
  Say("  The music's volume is %.1f", music:component("AudioSource"):loudness())
end

local function ChangeMusic()
  Say("Music begins")
  sounds:SetLayerMixerGroup(Layer.Music, mixer, "Music")
  sounds:PlayMusic("audio/day", true, nil)
  Seconds(4)
  Say("It changes, and tells when it is about to end")
  sounds:PlayMusic("audio/battle", false, function() Say("  4 seconds of the music are left") end)
  Seconds(5)
end

-- The client tells when voices begin and end, and the mixer makes room for them.
local function Speak()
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
end

local function Fight()
  local battle = Client.EffectAudioManager.Instance
  Say("An army marches, and a hundred swords and a hundred archers fight, three times each")
  local army = Client.NodeObjectManager.Instance:Spawn()
  army:transform():setPosition(Vec3(482, 0, 481))
  local march = battle:SpwanPersistentEffectAudio(Group.March, "audio/march", 0, nil, true)
  march.ArmyAudioSource:SetRoot(army:transform(), Vec3(0, 0, 0))
  for _ = 1, 3 do
    for i = 1, 100 do   -- two of each are heard
      battle:SpwanEffectAudio(Group.War, "audio/sword", false, 0, Vec3(480 + i % 10, 0, 480))
      battle:SpwanEffectAudio(Group.War, "audio/arrow", false, 0.3, Vec3(520, 0, 480 + i % 10))
    end
    Seconds(1)
  end
  battle:ReleasePersistentEffectAudio(march, true)
  Client.NodeObjectManager.Instance:Close(army)
  sounds:PlayUISound("audio/btn_click")
  Seconds(1)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do coroutine.yield() end
  Seconds(2)   -- until the rest of the sample is silent
  time = 0
  ChangeMusic()
  Speak()
  Fight()
  Client.SDKManager.Instance:QuitGame()
end)
