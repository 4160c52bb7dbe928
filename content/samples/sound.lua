-- An army marches and hundreds fight, but what is heard is a battle and no noise:
--   ./run --step 0.05 --script content/samples/sound.lua
-- It says among others, in this order:
--   march starts
--   sword starts
--   march stops
local Vec3, Group = Client.engine.Vec3, Client.AudioGroup
local Say, Seconds = Game.Say, Game.Seconds

local function Fight()
  -- Every sound, as it starts and stops
  Client.engine.Sounds.listen(function(event)
    Say("  %s %s from %s at %.0f, %.0f %s", event.clip, event.starts and "starts" or "stops",
      event.source, event.place.x, event.place.z, event.group)
  end)
  Say("An army marches, and a hundred swords and a hundred archers fight, three times each")
  local battle = Client.EffectAudioManager.Instance
  local army = Client.NodeObjectManager.Instance:Spawn()
  army:transform():setPosition(Vec3(482, 0, 481))
  local march = battle:SpwanPersistentEffectAudio(Group.March, "audio/march", 0, nil, true)
  march.ArmyAudioSource:SetRoot(army:transform(), Vec3(0, 0, 0))
  for _ = 1, 3 do
    for i = 1, 100 do   -- of a hundred equal sounds two are heard
      battle:SpwanEffectAudio(Group.War, "audio/sword", false, 0, Vec3(480 + i % 10, 0, 480))
      battle:SpwanEffectAudio(Group.War, "audio/arrow", false, 0.3, Vec3(520, 0, 480 + i % 10))
    end
    Seconds(1)
  end
  battle:ReleasePersistentEffectAudio(march, true)
  Client.NodeObjectManager.Instance:Close(army)
  Seconds(1)
end

-- The armies only stand there: what is heard is asked for above.
local function LineUp()
  local world, kinds, Vec2 = Client.BigWorldManager.Instance, Client.ArmType, Client.engine.Vec2
  for row = -1, 1 do
    for side = -1, 1, 2 do
      local group = side < 0 and 1 or 5   -- 5 is a formation of the enemy's
      world:SpwanArmyByFormat(100 + 2 * row + math.max(side, 0), group, 60, 0, kinds.HUMEN,
        Vec3(480 + 2.5 * side, 0, 480 + 3.5 * row), side < 0, Vec2(-side, 0), false)
    end
  end
  world:MoveCameraToPosImmediate(Vec3(480, 0, 480), 20)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  LineUp()
  Fight()
  Client.SDKManager.Instance:QuitGame()
end)
