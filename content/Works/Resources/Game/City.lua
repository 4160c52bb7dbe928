-- The player's city. Until castles stand, the rules make its layout, give it its frames, and tell how far it
-- has grown out of its main building.
City = City or {}

local Keys, castle, playersCity = Client.LuaEventKey, 7, 101

-- An empty one around that place.
function City.Found(place)
  local ground = Client.GameUtility.CreatePrimitiveLocalObj("castle", nil):transform()
  ground:setPosition(place)
  local root = Client.GameUtility.CreatePrimitiveLocalObj("city", ground):transform()
  root:setLocalPosition(Client.GameDefine.CITY_ROOT_OFFSET)
  City.layout = Client.CityBuildingBuilder(castle, playersCity, root, true)
  return City.layout
end

function City.Update(seconds)
  if City.layout then City.layout:Tick(seconds) end
end

-- In percent: 0 is the whole city, 100 its main building alone.
function City.Gather(percent)
  local castles, states = Client.CastleManager.Instance, Client.LodChangeStates
  castles.cityExpandProcess = percent
  castles.citylodStates = percent < 100 and states.LeMinExpandCity or states.LeReplaceModel
  if percent == 0 or percent == 100 then City.layout:ChangeCityInOutWorld(percent == 100) end
  City.layout:UpdateExpandCity()
end

-- What the player does in it, by the event's number.
local function Edit(uid, state)
  local building = City.layout:GetBuildingData()[uid]
  if building then building.buildingState = state end   -- else it is the gate or a tower
end
World.events[Keys.ClickCityBuilding] = function(_, uid) Edit(uid, Client.BuildingState.Selected) end
World.events[Keys.DragCityToNewPos] = function(_, uid) Edit(uid, Client.BuildingState.Normal) end
for _, event in ipairs { "DragCityBuilding", "CITYBUILDINGOVERLARP", "SelectMultiBuildings" } do
  World.events[Keys[event]] = World.events[Keys[event]] or function() end
end
-- A line of buildings has turned, or was dragged there by one of them.
World.events[Keys.DragMultiBuildingsToNewPos] = function(line, dragged)
  if dragged then return City.layout:ClearMultiSelectState() end
  for _, building in ipairs(line) do
    building.multiSelected = false
    building.buildingState = Client.BuildingState.Normal
  end
end
