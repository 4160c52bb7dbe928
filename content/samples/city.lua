-- The player founds a walled city, extends its road and turns it, drags a house onto others and back, lets it
-- become a larger one, and flies up until the whole city is one building:
--   ./run --step 0.05 --script content/samples/city.lua
-- It says among others, in this order:
--   The city stands within its wall
--   ...AA..KKKK.AA..
--   The road goes on, and branches off
--   ....---+--......
--   .......|........
--   A line is selected
--   It has turned
--   ....|..|........
--   Building 2 of castle 1001 is tapped
--   Building 2 may stand here: false
--   Building 2 may stand here: true
--   Building 2 of castle 1001 is dropped on cell 1453
--   .....AAKKKK.AA..
--   The house has become a larger one
--   .....BBKKKK.AA..
--   At 100 % shows K
--   At 8 % shows K|
--   At 0 % shows KBA||||||||
local Vec2i, Vec3, Input = Client.engine.Vec2i, Client.engine.Vec3, Client.engine.Input
local GameUtility, Say, Frames, Seconds = Client.GameUtility, Game.Say, Game.Frames, Game.Seconds
local house, road = { type = 10, model = 2, size = Vec2i(2, 2) }, { type = 52, model = 5200, size = Vec2i(1, 1) }
local city

local function Building(uid) return city:GetBuildingData()[uid] end

-- The city's grid has 55 x 55 cells, which are counted row by row.
local function Cell(column, row) return row * 55 + column end
local function Build(uid, kind, cell)
  return city:SpawnBuilding(uid, 1, kind.model, kind.size, cell, kind.type, false, true, kind == road)
end

-- A keep, two kinds of houses, and road tiles, which join their neighbours.
local function Letter(building)
  if building.buildType ~= road.type then return ("KAB"):sub(building.modelId, building.modelId) end
  local along, across = building.roadAroundType & 6 ~= 0, building.roadAroundType & 24 ~= 0
  return along and across and "+" or across and "|" or "-"
end

-- Shows the city from above, and what has changed since the last time. The player gets a moment to look at it, too.
local known = {}
local function Map(what)
  Say(what)
  local cells, changes = {}, {}
  for uid, building in pairs(city:GetBuildingData()) do
    local place, size = GameUtility.ConverBuildIndexToBuildPos(building.buildingIndex), building.buildingSize
    for column = place.x, place.x + size.x - 1 do
      for row = place.y, place.y + size.y - 1 do cells[Cell(column, row)] = Letter(building) end
    end
    local now = string.format("%d is %s at %d, %d", uid, Letter(building), place.x, place.y)
    if known[uid] ~= now then table.insert(changes, now) end
    known[uid] = now
  end
  for row = 29, 18, -1 do
    local line = {}
    for column = 18, 33 do table.insert(line, cells[Cell(column, row)] or ".") end
    Say("    %s", table.concat(line))
  end
  print("  Changed: " .. table.concat(changes, "; "))
  Seconds(2)
end

-- Tells of an event, and lets the rules answer it.
local function Hear(event, tell)
  local number = Client.LuaEventKey[event]
  local answer = World.events[number]
  World.events[number] = function(...)
    tell(...)
    answer(...)
  end
end
Hear("ClickCityBuilding", function(castle, uid) Say("  Building %d of castle %d is tapped", uid, castle) end)
Hear("DragCityBuilding", function(castle, uid) Say("  Building %d of castle %d is lifted", uid, castle) end)
Hear("CITYBUILDINGOVERLARP", function(uid, valid) Say("  Building %d may stand here: %s", uid, valid) end)
Hear("DragCityToNewPos", function(castle, uid, cell)
  Say("  Building %d of castle %d is dropped on cell %d", uid, castle, cell)
end)
Hear("SelectMultiBuildings", function(_, line) Say("  A line is selected: %d buildings", #line) end)
Hear("DragMultiBuildingsToNewPos", function(line) Say("  %d buildings have a new place", #line) end)

local function Found()
  local home, stands = GetPlayerPos(), false
  city = City.Found(Vec3(home.x, 0, home.y))
  city:SpawnMainBuilding(55, 1, 1, 1, Vec2i(4, 4), Cell(25, 25), true, true, false)
  city:CreateCityWall(true, 4, 500, 1, 501, 1, function() stands = true end)
  Build(2, house, Cell(21, 26))
  Build(3, house, Cell(30, 26))
  Build(100, road, Cell(22, 23))
  City.Gather(0)
  while not stands do Frames(1) end
  Map("The city stands within its wall")
end

local function Roads()
  local function Extend(from, first, last)
    for uid = first, last do
      from = Build(uid, road, city:FindVaildArenaAutoPlaceBuilding(from))
      Seconds(0.3)
    end
  end
  Extend(Building(100), 101, 105)
  Extend(Building(103), 106, 107)
  Map("The road goes on, and branches off")
  city:SelectBuildingsLine(Building(100))
  city:RotateBuildingsLine(Building(100))
  city:ClearMultiSelectState()
  Map("It has turned")
end

-- A finger takes a building so many cells to the right.
local function Drag(building, ...)
  local camera, from = Client.CameraManager.Instance:GetCurCamera(), building:GetCenterWorldPosition()
  local function Screen(cells)
    local way = Vec3(cells * Client.GameDefine.CITY_PER_GRIDE_LENGTH, 0, 0)
    return GameUtility.ConvertWorldPosToScreenPos(camera, from + way)
  end
  local finger, at = Input.press(Screen(0)), 0
  Frames(2)
  for _, cells in ipairs { ... } do
    while at ~= cells do
      at = at + (at < cells and 0.5 or -0.5)
      Input.move(finger, Screen(at))
      Frames(2)
    end
    Seconds(1)
  end
  Input.lift(finger)
  Frames(2)
end

local function House()
  Client.CastleManager.Instance.citylodStates = Client.LodChangeStates.None   -- at this height fingers reach buildings
  Client.CameraManager.Instance:GetCurCameraController().FreezeCamMove = true
  Drag(Building(2))   -- a drag without a way is a tap, which selects the house
  Seconds(1)
  Drag(Building(2), 4, 9, 2)
  Map("The house was dragged onto the keep, onto its neighbour and back")
  city:BeginBuildingUpDate(2, "City/PBR", "City/Site", 2, 2, true)
  Seconds(2)
  city:ResetBuildingUpdate(2)
  city:UpdateBuildingLevel(2, 2, 3)
  Map("The house has become a larger one")
end

-- Of buildings that would stand in each other's way while the city grows, one shows.
local function Fly(...)
  local home = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)
  for _, percent in ipairs { ... } do
    City.Gather(percent)
    Client.BigWorldManager.Instance:MoveCameraToPosImmediate(home, percent == 100 and 32 or 8)
    Frames(5)
    local shown = {}
    for _, building in pairs(city:GetBuildingData()) do
      if building.isShowing then table.insert(shown, Letter(building)) end
    end
    Say("  At %d %% shows %s", percent, table.concat(shown))
    Seconds(1)
  end
end

Client.TaskManager.CreateTask(function()
  World.Await()
  Found()
  Client.BigWorldManager.Instance:MoveCameraToHeight(8, nil, nil)
  Roads()
  House()
  Say("The city gathers in its keep, and grows again")
  Fly(2, 4, 8, 100, 8, 4, 0)
  Client.SDKManager.Instance:QuitGame()
end)
