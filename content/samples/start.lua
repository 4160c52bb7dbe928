-- What the player finds at home: his city, a neighbour, and an army that marches out against monsters. `./run` begins
-- so, unless another script is named:
--   ./run --step 0.05 --seconds 60 --script content/samples/start.lua
-- It says among others, in this order:
--   The city has 73 buildings
--   The army marches out
--   The monsters are beaten
--   The army is at home again
local Vec2, Vec2i, Vec3 = Client.engine.Vec2, Client.engine.Vec2i, Client.engine.Vec3
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local home, world = GetPlayerPos(), Client.BigWorldManager.Instance
local house, road = { type = 10, size = Vec2i(2, 2) }, { type = 52, size = Vec2i(1, 1) }

-- Four streets from west to east, two that join them, and one from the gate to the keep. Houses, towers and trees stand
-- along the former, but not before the keep.
local function Found()
  local city, uid, buildings = City.Found(Vec3(home.x, 0, home.y)), 1, 0
  local function Add(kind, model, column, row)
    uid = uid + 1
    city:SpawnBuilding(uid, 1, model, kind.size, row * 55 + column, kind.type, false, true, kind == road)
  end
  city:SpawnMainBuilding(55, uid, 1, 1, Vec2i(4, 4), 25 * 55 + 25, true, true, false)
  city:CreateCityWall(true, 4, 500, 1, 501, 1, function() end)
  for row = 14, 41, 9 do
    for column = 10, 44 do Add(road, 5200, column, row) end
    for column = 11, 42, 3 do
      for _, side in ipairs { -2, 1 } do
        local isBeforeKeep = column > 21 and column < 31 and row + side < 32
        if not isBeforeKeep then
          buildings = buildings + 1
          Add(house, buildings % 7 == 0 and 6 or buildings % 11 == 0 and 5 or 2 + buildings % 2, column, row + side)
        end
      end
    end
  end
  for row = 15, 40 do
    for _, column in ipairs { 10, 44 } do
      if (row - 14) % 9 > 0 then Add(road, 5200, column, row) end
    end
  end
  for row = 3, 22 do
    if row ~= 14 then Add(road, 5200, 27, row) end
  end
  City.Gather(0)
  Say("The city has %d buildings", buildings)
end

local function Neighbour()
  Castles.known[2003] = { kind = 101, place = Vec3(home.x - 12, 0, home.y + 7) }
  Castles.Show(home, Vec2(100, 100))
end

-- Each second costs the monsters six men, and the army one.
local function March()
  local army, monsters, men = 42, 43, 60
  local function Spawn(uid, kind, group, x, isOwn)
    world:SpwanArmyByFormat(uid, group, men, 0, kind, Vec3(home.x + x, 0, home.y), isOwn, Vec2(1, 0), false)
  end
  Spawn(army, Client.ArmType.HUMEN, 1, 5, true)
  Spawn(monsters, Client.ArmType.MONSTER, 5, 18, false)
  Seconds(5)   -- for a look at the city
  world:MoveCameraToLegionNodeObject(army, 1, 45)
  Say("The army marches out")
  Armies.Attack(army, monsters, true)
  while not world:IsInFight(army) do Frames(1) end
  for lost = 1, 10 do
    Seconds(1)
    world:UpdateArmyBlood(army, lost)
    world:UpdateArmyBlood(monsters, 6 * lost)
  end
  Armies.Remove(monsters)
  Say("The monsters are beaten")
  Armies.March(army, home + Vec2(5, 0), function() Say("The army is at home again") end)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Found()
  Neighbour()
  March()
end)
