-- Four moments of the game for the README: a city, the world in its fog, a battle and a level.
local Vec2, Vec2i, Vec3 = Client.engine.Vec2, Client.engine.Vec2i, Client.engine.Vec3
local Frames, Seconds, world = Game.Frames, Game.Seconds, Client.BigWorldManager.Instance
local place = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)

function FormationLodLevel() return 0, 0 end   -- all soldiers show

local function Take(name)
  Client.engine.Painting.save(os.getenv("PICTURES") .. "/" .. name .. ".png")
  Frames(2)
end

-- Rows of houses along its streets.
local function BuildCity()
  local city, uid = City.Found(place), 1
  local function Build(kind, model, size, column, row)
    uid = uid + 1
    city:SpawnBuilding(uid, 1, model, Vec2i(size, size), row * 55 + column, kind, false, true, kind == 52)
  end
  city:SpawnMainBuilding(55, 1, 1, 1, Vec2i(4, 4), 25 * 55 + 25, true, true, false)
  for _, row in ipairs { 14, 23, 32 } do
    for column = 8, 45 do Build(52, 5200, 1, column, row) end
  end
  for row = 8, 22 do
    if row ~= 14 then Build(52, 5200, 1, 26, row) end
  end
  for number, column in ipairs { 9, 13, 17, 21, 29, 33, 37, 41 } do
    for line, row in ipairs { 11, 16, 20, 25, 29, 34 } do Build(10, 2 + (number + line) % 2, 2, column, row) end
  end
  local stands = false
  city:CreateCityWall(true, 4, 500, 1, 501, 1, function() stands = true end)
  while not stands do Frames(1) end
  City.Gather(0)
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
  BuildCity()
  world:MoveCameraToPosImmediate(place, 11)
  Seconds(3)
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
