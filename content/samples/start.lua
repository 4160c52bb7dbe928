-- A tour through the whole game, with which `./run` begins: a day in the city, the lands around it under their fog, a
-- siege, a rainy night, a level of the shooting game, and home again. It ends after two minutes:
--   ./run --step 0.05 --seconds 200 --script content/samples/start.lua
-- It says among others, in this order:
--   This is your city
--   New houses are built
--   Beyond your valley lies fog
--   A scout rides out
--   Your armies attack Heronford
--   Heronford is yours
--   Night falls, and it rains
--   The heroes fight by themselves
--   Home again
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Say, Frames, Seconds, Fly = Game.Say, Game.Frames, Game.Seconds, World.Fly
local map, fog = Client.BigWorldManager.Instance, Client.BigworldFogManager.Instance
local home = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)
local town = 10409   -- Heronford, which is numbered by its place in Define/Lands.lua

-- Smoke over every fifth house.
local function LightFires()
  for uid, building in pairs(City.layout:GetBuildingData()) do
    if building.modelId < 4 and uid % 5 == 0 then
      local smoke = Game.Show("models/effects/chimney_smoke", building:GetCenterWorldPosition() + Vec3(0, 0.3, 0))
      local puffs = smoke.Root:object():component("Emitter")
      puffs.startSize, puffs.startSpeed = 0.07, 0.12
    end
  end
end

-- Cottages around the keep.
local cells = { { 23, 23 }, { 30, 23 }, { 23, 26 }, { 30, 26 }, { 23, 29 }, { 30, 29 } }
local function Build(number)
  local cottage, house, cell = 7, 10, cells[number]
  City.layout:SpawnBuilding(900 + number, 1, cottage, Client.engine.Vec2i(2, 2), cell[2] * 55 + cell[1], house, false, true, false)
end

local function LiveInTown()
  City.Settle(home)
  map:MoveCameraToPosImmediate(home - Vec3(0, 0, 1), 10)
  LightFires()
  World.AwaitCurtain()
  Say("This is your city. Everybody is out and about")
  Fly(home + Vec3(0, 0, 1), 6, 5)
  Say("New houses are built")
  for number = 1, #cells do
    Build(number)
    Fly(home, 6 - number / 3, 1)
  end
  Seconds(0.5)
end

-- Sends a rider along a way, as large as all that one sees from so high.
local function Ride(way, speed)
  local rider = Game.Show("models/prefabs/rider", home)
  rider.Root:setLocalScale(Vec3(7, 7, 7))
  for i = 2, #way do
    local from, step, begin, share = way[i - 1], way[i] - way[i - 1], Client.engine.Time.now(), 0
    rider.Root:setLocalEulerAngles(Vec3(0, math.deg(math.atan(step.x, step.y)), 0))
    while share < 1 do
      share = math.min((Client.engine.Time.now() - begin) * speed / math.sqrt(step.x ^ 2 + step.y ^ 2), 1)
      rider.Root:setPosition(Vec3(from.x + share * step.x, 0, from.y + share * step.y))
      Frames(1)
    end
  end
  rider:Destroy()
end

-- The camera rises until the valley is an island in the fog, which lifts where a scout rides: round a lake, and on to
-- the town.
local function ExploreTheWorld()
  local from, lake, to, speed = Vec2(home.x, home.z), Vec2(730, 628), Castles.known[town].place, 65
  World.Explore(string.rep("\x55", 625))   -- marks nothing as explored
  fog:DigFogRect(from, "", 200, false)
  Fly(home, 20, 4)
  Say("Beyond your valley lies fog")
  Fly(home, 180, 8)
  Say("A scout rides out, to the lands of Countess Ilva")
  local way = { from, lake, Vec2(to.x, to.z) }
  fog:CreateScoutTask(1, way, speed, 60, 711 / speed * 1000, 0, true)
  Client.TaskManager.CreateTask(function() Ride(way, speed) end)
  Fly(Vec3(lake.x, 0, lake.y), 140, 5)
  Fly(to, 140, 7)
end

-- Airships, catapults and infantry meet in four rows before the town, while two more armies storm it.
local function Besiege()
  local place, uid, rows, ours, theirs = Castles.known[town].place, 100, {}, 4, 6
  local function Army(formation, x, z)
    local isOwn, men, ahead = formation == ours, 200, Vec2(x < 0 and 1 or -1, 0)
    uid = uid + 1
    map:SpwanArmyByFormat(uid, formation, men, 0, Client.ArmType.HUMEN, place + Vec3(x, 0, z), isOwn, ahead, false)
    return uid
  end
  for row = 1, 4 do rows[row] = { Army(ours, -12, -4 - 4 * row), Army(theirs, 12, -4 - 4 * row) } end
  local left, right = Army(ours, -14, 0), Army(ours, 14, 0)
  Fly(place - Vec3(0, 0, 6), 44, 6)
  Say("Your armies attack Heronford")
  Armies.Attack(left, town, false)
  Armies.Attack(right, town, false)
  for _, row in ipairs(rows) do
    Armies.Attack(row[1], row[2], true)
    Armies.Attack(row[2], row[1], true)
  end
  Client.TaskManager.CreateTask(function()   -- each second of the siege costs them 14 men, and you 4
    for second = 1, 14 do
      Seconds(1)
      for _, row in ipairs(rows) do
        map:UpdateArmyBlood(row[1], 4 * second)
        map:UpdateArmyBlood(row[2], 14 * second)
      end
    end
    for _, row in ipairs(rows) do Armies.Remove(row[2]) end
  end)
  Fly(place - Vec3(0, 0, 8), 32, 9)   -- the camera flies over the battle
  Fly(place, 30, 7)                   -- the camera flies on to the burning town
end

local function Night()
  local day, weather = Client.EnviromentTimeManager.Instance, Client.WeatherManager.Instance
  day:SetEnviroment(Client.TimeEnum.DayTime)
  day:UpdateEnviroment(Client.TimeEnum.Night)
  weather:Run()
  weather:ChangeWeather(Client.WeatherEnum.Rain)
  Say("Night falls, and it rains")
  Fly(Castles.known[town].place, 44, 8)
end

local function PlayLevel()
  local isReady, isLeft = false, false
  Shooter.Enter(12, function() isReady = true end, nil, function() isLeft = true end)
  while not isReady do Frames(1) end
  Client.Vorn.ShootingGame.ShootGameManager.Instance:ChangeAutoBattle()
  Say("The heroes fight by themselves")
  while not isLeft do Frames(1) end
end

local function ComeHome()
  while not World.ready do Frames(1) end
  Client.WeatherManager.Instance:ChangeWeather(Client.WeatherEnum.Fine)
  Client.EnviromentTimeManager.Instance:SetEnviroment(Client.TimeEnum.Night)
  City.LightDoors(true)
  City.Settle(home)
  for number = 1, #cells do Build(number) end
  map:MoveCameraToPosImmediate(home, 12)
  World.AwaitCurtain()
  Say("Home again. What happens next is yours to write")
  Fly(home, 6, 6)
  Client.EnviromentTimeManager.Instance:UpdateEnviroment(Client.TimeEnum.DayTime)   -- the sun rises
  City.LightDoors(false)
  Fly(home, 8, 4)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Client.GameQuality.Instance:SwitchLevelInt(2)   -- level 2 shows weather
  for _, part in ipairs { LiveInTown, ExploreTheWorld, Besiege, Night, PlayLevel, ComeHome } do part() end
  Client.SDKManager.Instance:QuitGame()
end)
