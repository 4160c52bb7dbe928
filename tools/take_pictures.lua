-- Four moments of the game for the README: a city, the world in its fog, a battle and a level.
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Frames, Seconds, world = Game.Frames, Game.Seconds, Client.BigWorldManager.Instance
local place = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)

local function Take(name)
  Client.engine.Painting.save(os.getenv("PICTURES") .. "/" .. name .. ".png")
  Frames(2)
end

-- At home, with smoke over some of its houses.
local function LiveInTown()
  City.Settle(place)
  world:MoveCameraToPosImmediate(place - Vec3(0, 0, 0.7), 12)   -- from where its wall is seen
  Seconds(5)   -- until all its houses have come
  for uid, building in pairs(City.layout:GetBuildingData()) do
    if building.modelId < 5 and uid % 5 == 0 then   -- a house
      local smoke = Game.Show("models/effects/chimney_smoke", building:GetCenterWorldPosition() + Vec3(0, 0.3, 0))
      local puffs = smoke.Root:object():component("Emitter")
      puffs.startSize, puffs.startSpeed = 0.07, 0.12
    end
  end
  Seconds(3)
end

-- Castles and armies on the shore of a lake, in what the player has explored.
local function Explore()
  local shore, city, tower, lines = Vec3(706, 0, 676), 101, 102, Client.MarchLineType
  for i, one in ipairs { { city, -20, 12 }, { city, 26, -20 }, { tower, 5, 0 }, { tower, -34, -16 }, { tower, 10, 34 } } do
    local model = one[1] == tower and "models/prefabs/watchtower" or nil
    Castles.known[3000 + i] = { kind = one[1], place = shore + Vec3(one[2], 0, one[3]), model = model }
  end
  for uid, way in ipairs { { -15, 9, 1, 1 }, { 22, -17, 9, -3 }, { -31, -13, -24, 7 } } do
    local from, to = Vec2(shore.x + way[1], shore.z + way[2]), Vec2(shore.x + way[3], shore.z + way[4])
    local isOwn = uid ~= 2
    world:SpwanArmyByFormat(uid, 1, 60, 0, Client.ArmType.HUMEN, Vec3(from.x, 0, from.y), isOwn, Vec2(1, 0), false)
    world:DrawPath(uid, { from, to }, 0, isOwn and lines.SelfMarchLine or lines.OtherAttackMarchLine,
                   Client.LineArrowType.GreenArrow, 1, 0, false, 0)
  end
  World.Explore(string.rep("\x55", 625))   -- nothing of it
  world:MoveCameraToPosImmediate(shore, 125)
  for _, clear in ipairs { { -14, 6 }, { 22, -6 } } do
    Client.BigworldFogManager.Instance:DigFogRect(Vec2(shore.x + clear[1], shore.z + clear[2]), "", 75, false)
  end
  Seconds(3)
end

-- Two hosts meet: catapults and airships in the middle, infantry on both wings.
local function Fight()
  local center, uid = place + Vec3(-34, 0, 20), 100
  function Armies.ShowPlate() end   -- plates would hide them
  local function Meet(ours, theirs, x, z)
    uid = uid + 2
    for i, side in ipairs { -1, 1 } do
      world:SpwanArmyByFormat(uid + i, i == 1 and ours or theirs, 200, 0, Client.ArmType.HUMEN, center + Vec3(side * x, 0, z), i == 1,
                              Vec2(-side, 0), false)
    end
    return uid + 1, uid + 2
  end
  local fights = { { Meet(4, 6, 3.4, 0.3) } }
  for _, z in ipairs { 4.6, 3.4, -3, -4.2, -5.4 } do
    table.insert(fights, { Meet(1, 5, 1.2, z) })
    for file = 2, 4 do Meet(1, 5, 1.7 * file - 0.5, z) end
  end
  world:MoveCameraToPosImmediate(center, 29)
  Seconds(1)
  for _, two in ipairs(fights) do
    Armies.Fight(two[1], true, two[2], true)
    Armies.Fight(two[2], true, two[1], true)
  end
  Seconds(4)
end

-- The heroes find their way to the boss by themselves.
local function MeetBoss()
  ShootPlayerData.CheckCurFirstEnter = function() return false end   -- no talk
  local isReady, isThere, introduced = false, false, Shooter.steps[22]
  Shooter.steps[22] = function()
    introduced()
    isThere = true
  end
  Shooter.Enter(1, function() isReady = true end)
  while not isReady do Frames(1) end
  Client.Vorn.ShootingGame.ShootGameManager.Instance:ChangeAutoBattle()
  while not isThere do Frames(1) end
  Seconds(2)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  LiveInTown()
  Take("city")
  Explore()
  Take("world")
  World.Explore(string.rep("\xAA", 625))
  Fight()
  Take("battle")
  MeetBoss()
  Take("level")
  Client.SDKManager.Instance:QuitGame()
end)
