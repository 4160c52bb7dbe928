-- The player's city, which stands in a castle.
City = City or {}

local Keys, castle, playersCity = Client.LuaEventKey, 1001, 101

-- An empty one around that place, instead of the one before.
function City.Found(place)
  City.layout = Castles.Build(castle, playersCity, place, true):GetCityBuilder()
  return City.layout
end

-- In percent: 0 is the whole city, 100 its main building alone.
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
  if building then building.buildingState = state end   -- else it is the gate or a tower
end
function City.Deselect() Edit(edited.castle, edited.uid, States.Normal) end
World.events[Keys.ClickCityBuilding] = function(castle, uid)
  City.Deselect()
  edited = { castle = castle, uid = uid }
  Edit(castle, uid, States.Selected)
end
World.events[Keys.DragCityToNewPos] = function(castle, uid) Edit(castle, uid, States.Normal) end
-- Dropped where it can't stand, it goes back, and nobody tells.
World.events[Keys.DragCityBuilding] = function(castle, uid)
  Client.TaskManager.CreateTask(function()
    while Client.UInput.Instance.curTouchCount > 0 do Game.Frames(1) end
    Game.Frames(1)
    Edit(castle, uid, States.Normal)
  end)
end
-- A second finger gives the drag up, and the building goes back, or the whole line.
World.events[Keys.OnCancelPlaceBuilding] = function()
  City.Deselect()
  for _, layout in pairs { Layout(edited.castle), City.layout } do layout:ClearMultiSelectState() end
end
for _, event in ipairs { "CITYBUILDINGOVERLARP", "SelectMultiBuildings" } do
  World.events[Keys[event]] = World.events[Keys[event]] or function() end
end
-- A line of buildings has turned, or was dragged there by one of them.
World.events[Keys.DragMultiBuildingsToNewPos] = function(line, dragged)
  if dragged then return dragged:ClearMultiSelectState() end
  for _, building in ipairs(line) do
    building.multiSelected = false
    building.buildingState = Client.BuildingState.Normal
  end
end
