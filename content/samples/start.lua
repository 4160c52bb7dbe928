-- What the player finds at home: his city, a neighbour, and an army that marches out against monsters. `./run` begins
-- so, unless another script is named:
--   ./run --step 0.05 --seconds 60 --script content/samples/start.lua
-- It says among others, in this order:
--   This is your city
--   The army marches out
--   The monsters are beaten
--   The army is at home again
local Vec2, Vec2i, Vec3 = Client.engine.Vec2, Client.engine.Vec2i, Client.engine.Vec3
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local home, world = GetPlayerPos(), Client.BigWorldManager.Instance

-- Each letter stands on 3 x 3 of the city's cells. The keep is in the middle.
local plan = {
  " babaotaba ",
  "+---------+",
  "|aboabatab|",
  "|batbaobab|",
  "+---------+",
  "|ab     ba|",
  "|ot     ab|",
  "|ba     to|",
  "+----+----+",
  "|abo | bab|",
  "|tab | oba|",
  "+----+----+",
  "     |     ",
  "     |     ",
  "     |     ",
}
local models = { a = 2, b = 3, t = 5, o = 6 }   -- two kinds of houses, towers and oaks

local function Found()
  local city, uid, house, road = City.Found(Vec3(home.x, 0, home.y)), 1, 10, 52
  local function Add(kind, model, size, column, row)
    uid = uid + 1
    city:SpawnBuilding(uid, 1, model, Vec2i(size, size), row * 55 + column, kind, false, true, kind == road)
  end
  city:SpawnMainBuilding(55, uid, 1, 1, Vec2i(4, 4), 25 * 55 + 25, true, true, false)
  city:CreateCityWall(true, 4, 500, 1, 501, 1, function() end)
  for number, line in ipairs(plan) do
    for letter = 1, #line do
      local mark, column, row = line:sub(letter, letter), 8 + 3 * letter, 47 - 3 * number
      if models[mark] then Add(house, models[mark], 2, column, row) end
      for cell = 0, 2 do
        if mark == "-" or mark == "+" then Add(road, 5200, 1, column + cell, row + 1) end
        if mark == "|" or mark == "+" and cell ~= 1 then Add(road, 5200, 1, column + 1, row + cell) end
      end
    end
  end
  City.Gather(0)
  Say("This is your city")
end

local function Neighbour()
  Castles.known[2003] = { kind = 101, place = Vec3(home.x + 11, 0, home.y + 6) }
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
  Armies.March(army, home + Vec2(5, 0), function()
    world:CancelTrackNodeObject()   -- the player may look around
    Say("The army is at home again")
    world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 12)
  end)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Found()
  Neighbour()
  March()
end)
