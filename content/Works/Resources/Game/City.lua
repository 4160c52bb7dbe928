-- The player's city, which stands in a castle. `home` is its place as soon as he has settled, and `moved` has the cells of
-- the buildings that he has dragged elsewhere, so that he finds them there when he comes back from a level.
City.moved = City.moved or {}

local Keys, castle, playersCity = Client.LuaEventKey, 1001, 101

-- An empty city around that place, instead of the one before.
function City.Found(place)
  City.layout = Castles.Build(castle, playersCity, place, true):GetCityBuilder()
  return City.layout
end

-- Over a keep flies a flag in its owner's colour, from near and from afar, as soon as either model has come.
function City.RaiseFlag(city, owner)
  local keep = city.mainBuilding
  keep:AddModelLoadListener(function()
    local shown, color = Client.BuildingManager.Instance:GetRBuilding(keep.uniqueId), Client.UIHelper.HexToColor(owner.color)
    for _, view in pairs { shown.defaultHDBuilding, shown.worldLodBuilding } do
      local model = view:GetRoot()
      if model then model:transform():find("banner"):object():component("MeshRenderer"):material():setColor("_Color", color) end
    end
  end)
end

-- Builds a city's keep, from whose number on its buildings are counted. From above it is all that shows of the city.
function City.BuildKeep(city, first, owner)
  local cell = City.moved[first] or 25 * 55 + 25
  city:SpawnMainBuilding(55, first, 1, 1, Client.engine.Vec2i(4, 4), cell, true, true, false)
  City.RaiseFlag(city, owner)
end
function City.Fill(city, first)   -- builds the town round the keep
  local uid, house, road = first, Client.GameDefine.NOWALK_BUILDING_TYPE, 52   -- nobody walks through these houses
  local function Add(kind, model, size, column, row)
    uid = uid + 1
    local cell = City.moved[uid] or row * 55 + column
    city:SpawnBuilding(uid, 1, model, Client.engine.Vec2i(size, size), cell, kind, false, true, kind == road)
  end
  local plan = City.plan
  local function IsRoad(line, letter) return plan[line] and plan[line]:sub(letter, letter) == "#" end
  city:CreateCityWall(true, 4, first + 499, 1, first + 500, 1, function() end)
  for line = 1, #plan do
    for letter = 1, #plan[line] do
      local building, column, row = City.buildings[plan[line]:sub(letter, letter)], 3 * letter - 1, 53 - 3 * line
      if building then Add(house, building.model, building.size, column, row + math.min(0, 3 - building.size)) end
      if IsRoad(line, letter) then
        Add(road, 5200, 1, column + 1, row + 1)
        for x = -1, 1 do
          for y = -1, 1 do   -- a road leads on to its neighbours
            if x * y == 0 and x ~= y and IsRoad(line - y, letter + x) then Add(road, 5200, 1, column + 1 + x, row + 1 + y) end
          end
        end
      end
    end
  end
end
Game.CheckPlan("Define/CityConfig", City.plan, function(letter) return City.buildings[letter] or letter:find("[#. ]") end,
  "take the letter of a building, or give it to one of yours")

-- People stroll from house to house, as long as the whole city is seen.
local inhabitants = 30
local function People()
  local home = Castles.Get(castle)
  return home and home:GetCityWorkerManager()
end
local function Stroll(people, uid)
  if not people:GetCityRole(uid) then return end   -- the city has gone
  people:PlayWalk(uid)
  people:workerMoveAction(uid, people:GetRandomWalkIndex(), function()
    people:PlayIdle(uid)
    Game.After(2, function() Stroll(people, uid) end)
  end, Client.engine.Vec3(), -1)
end
local function Populate()
  local people, footman, farmer, slowly, size = People(), 1, 4, 2, 0.12
  people:InitPathsData(55)
  people:OnBuildingChange()   -- they go round the houses that stand there
  for uid = 1, inhabitants do
    local role = uid % 3 == 0 and footman or farmer
    people:SpawnCityRole(uid, 1, "", people:GetRandomWalkIndex(), role, slowly, Client.engine.Vec3(size, size, size), 0,
        Client.engine.Vec2(), 0)
    people:SetWorkerActive(uid, true)
    Stroll(people, uid)
  end
end
local function ShowPeople(show)
  local people = People()
  if not people then return end
  for uid = 1, inhabitants do people:SetWorkerActive(uid, show) end
end
World.events[Keys.ShrinkCityFinishToWorld] = function() ShowPeople(false) end
World.events[Keys.WorldToExpandCity] = function() ShowPeople(true) end

function City.Settle(place)
  City.home = place
  local city = City.Found(place)
  City.BuildKeep(city, 1, Lands.realms[1])
  City.Fill(city, 1)
  City.Gather(100)   -- loads the town's model for afar before the player rises
  City.Gather(0)
  Lands.Settle(place)
  Castles.ShowName(castle)
  Populate()
  local arrive = World.Prepare()
  city:AddModelListener(function(share)
    if share < 1 then return end
    arrive()
    if City.isDark then City.LightDoors(true) end
  end)
end

-- How far the city's houses have gathered, in percent: at 0 it shows whole, at 100 its keep alone.
function City.Gather(percent)
  local castles, states = Client.CastleManager.Instance, Client.LodChangeStates
  castles.cityExpandProcess = percent
  castles.citylodStates = percent < 100 and states.LeMinExpandCity or states.LeReplaceModel
  if percent == 0 or percent == 100 then City.layout:ChangeCityInOutWorld(percent == 100) end
  City.layout:UpdateExpandCity()
end

-- What the player does in the city of a castle. He edits the building that he has tapped last.
local States, edited = Client.BuildingState, {}
local function Layout(castle)
  local home = castle and Castles.Get(castle)
  return home and home:GetCityBuilder()
end
local function Edit(castle, uid, state)
  local layout = Layout(castle)
  local building = layout and layout:GetBuildingData()[uid]
  if not building then return end   -- the finger has tapped the gate or a tower
  building.buildingState = state
  if City.isDark and Castles.Get(castle).IsSelf then City.LightDoor(uid) end   -- editing gives doors their usual look
end
function City.Deselect()   -- also unselects a line of buildings
  Edit(edited.castle, edited.uid, States.Normal)
  for _, layout in pairs { Layout(edited.castle), City.layout } do layout:ClearMultiSelectState() end
end
World.events[Keys.ClickCityBuilding] = function(castle, uid)
  City.Deselect()
  edited = { castle = castle, uid = uid }
  Edit(castle, uid, States.Selected)
  local layout = Layout(castle)
  local building = layout and layout:GetBuildingData()[uid]
  local tap = building and (City.taps[building.modelId] or "A road")
  if type(tap) == "function" then return tap() end
  if tap then Game.Say("%s. Drag it to another place, if you like", tap) end
end
World.events[Keys.DragCityToNewPos] = function(castle, uid, cell)
  City.moved[uid] = cell
  Edit(castle, uid, States.Normal)
end
-- While a building is dragged, its city shows the cells on which it may stand. A building that is dropped elsewhere goes
-- back to its place, or the whole line does.
local hasRoom = true
World.events[Keys.CITYBUILDINGOVERLARP] = function(_, isFree) hasRoom = isFree end
World.events[Keys.DragCityBuilding] = function(castle, uid)
  local city = Layout(castle)
  if city then city:CityGridFadeIn(false) end
  Client.TaskManager.CreateTask(function()
    while Client.UInput.Instance.curTouchCount > 0 do Game.Frames(1) end
    Game.Frames(1)
    if not hasRoom then Game.Say("There is no room. It goes back to its place") end
    hasRoom = true
    Edit(castle, uid, States.Normal)
    local layout = Layout(castle)
    if not layout then return end
    layout:ClearMultiSelectState()
    layout:CityGridFadeOut(false)
  end)
end
-- A second finger gives the drag up, and what was dragged goes back.
World.events[Keys.OnCancelPlaceBuilding] = City.Deselect
World.events[Keys.SelectMultiBuildings] = World.events[Keys.SelectMultiBuildings] or function() end
-- The player has turned a line of buildings, or dragged it there by one of them.
World.events[Keys.DragMultiBuildingsToNewPos] = function(line, dragged)
  if dragged then return dragged:ClearMultiSelectState() end
  for _, building in ipairs(line) do
    building.multiSelected = false
    building.buildingState = Client.BuildingState.Normal
  end
end

-- At night light falls from the doors of all cities.
local lamplight = Client.engine.Color(2.6, 1.8, 0.7, 1)   -- brighter than anything, since the night darkens all
function City.LightDoor(uid)
  local building = Client.BuildingManager.Instance:GetRBuilding(uid)
  local model = building and building.defaultHDBuilding:GetRoot()
  local door = model and model:transform():find("door")
  if not door then return end
  local look = door:object():component("MeshRenderer"):material()
  City.wood = City.wood or look:getColor("_Color")
  look:setColor("_Color", City.isDark and lamplight or City.wood)
end
function City.LightDoors(isDark)
  City.isDark = isDark
  local cities, lit = { castle }, 0
  for uid, known in pairs(Castles.known) do
    if known.kind == playersCity and Castles.Get(uid) then table.insert(cities, uid) end
  end
  Client.TaskManager.CreateTask(function()
    for _, city in ipairs(cities) do
      local layout = Layout(city)
      for uid, building in pairs(layout and layout:GetBuildingData() or {}) do
        if City.isDark ~= isDark or not World.ready then return end
        if City.taps[building.modelId] then
          City.LightDoor(uid)
          lit = lit + 1
          if lit % 4 == 0 then Game.Frames(1) end
        end
      end
    end
  end)
end

-- Tells a newcomer what he can do next, unless he finds it out himself. Who is on an adventure hears it at home.
local function Teach()
  local known, foxes, village = Castles.known, 2010, 2011
  local function Await(seconds, text, isDone)   -- until it is done
    local due, isTold = Client.engine.Time.now() + seconds, false
    while not isDone() do
      if not isTold and World.ready and Client.engine.Time.now() >= due then
        World.AwaitCurtain()
        Game.Say(text)
        isTold = true
      end
      Game.Frames(10)
    end
  end
  Client.TaskManager.CreateTask(function()
    Await(12, "Two fingers take you up, to see the land around your city", function() return World.band >= 7 end)
    Await(1, "Raiders camp south-west of your city. Hold a finger on it, and drag troops onto them",
      function() return not known[foxes] end)
    Await(7, "South of your city lies Heronwick, a village with 60 men. Your troops can win it",
      function() return not known[village] or known[village].isOwn end)
    Await(7, "The market arms more men for your coins, and adventures bring more coins", function() return Market.recruits > 0 end)
  end)
end

-- A player without a city founds one with a finger that rests on free ground for a second. It may tremble.
local press
World.events[Keys.ClickTerrainBegin] = function(finger)
  local own, fingers, still = {}, Client.UInput.Instance, Game.Spot(0, 0.02).y
  press = own
  if City.layout then return end
  Game.After(1, function()
    local way = fingers.curTouchPos - finger
    local rests = fingers.curTouchCount == 1 and math.abs(way.x) < still and math.abs(way.y) < still
    if press ~= own or not rests or City.layout or not World.ready then return end
    if World.band > 1 then return Game.Say("Come down to the ground to found your city") end
    local place = GetPlayerPos()
    City.Settle(Client.engine.Vec3(place.x, 0, place.y))
    Client.BigWorldManager.Instance:MoveCameraToPosImmediate(City.home, 10)
    Game.Say("This is your city. Tap what you would like to know")
    Teach()
  end)
end
World.events[Keys.OnAppPause] = function() press = nil end   -- a phone call may have taken the finger away
