-- Four moments of the game for the README: a city, the world in its fog, a battle and a level.
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Frames, Seconds, world = Game.Frames, Game.Seconds, Client.BigWorldManager.Instance
local place = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)

function FormationLodLevel() return 0, 0 end   -- all soldiers show

local function Take(name)
  Client.engine.Painting.save(os.getenv("PICTURES") .. "/" .. name .. ".png")
  Frames(2)
end

-- Five armies on each side.
local function Fight()
  local center, uid = place + Vec3(0, 0, -12), 100
  for row = -2, 2 do
    for side, group in pairs { [-1] = row % 2 == 0 and 4 or 1, [1] = row % 2 == 0 and 6 or 5 } do
      uid = 110 + 2 * row + math.max(side, 0)
      world:SpwanArmyByFormat(uid, group, 60, 0, Client.ArmType.HUMEN, center + Vec3(4 * side, 0, 3.5 * row), side < 0,
                              Vec2(-side, 0), false)
    end
  end
  world:MoveCameraToPosImmediate(center, 26)
  Seconds(1)
  for row = -2, 2 do Armies.Attack(110 + 2 * row, 111 + 2 * row, true) end
end

Client.TaskManager.CreateTask(function()
  World.Await()
  City.Settle(place)
  world:MoveCameraToPosImmediate(place, 9)
  Seconds(8)   -- until all its houses have come
  Take("city")
  World.Explore(string.rep("\x55", 625))   -- nothing of it
  local middle = place + Vec3(35, 0, 28)   -- with the neighbours
  world:MoveCameraToPosImmediate(middle, 165)
  Client.BigworldFogManager.Instance:DigFogRect(Vec2(middle.x, middle.z), "", 110, false)
  Seconds(3)
  Take("world")
  World.Explore(string.rep("\xAA", 625))
  Fight()
  Seconds(4)
  Take("battle")

  ShootPlayerData.CheckCurFirstEnter = function() return false end   -- no talk
  local ready = false
  Shooter.Enter(1, function() ready = true end)
  while not ready do Frames(1) end
  Seconds(3)
  Take("level")
  Client.SDKManager.Instance:QuitGame()
end)
