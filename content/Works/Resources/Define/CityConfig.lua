-- What stands in cities.

-- A model: how large it is drawn, which yields when buildings get in each other's way while the city grows
-- (the higher number), and the cells that it covers.
local function Model(name, scale, priority, width, depth)
  return { skin = "models/prefabs/" .. name, rotate = 0, scale = scale, inCityScale = 1, priority = priority,
    space = { 0, width, depth } }
end

local models = {
  [1] = Model("keep", 0.95, 1, 4, 4),      -- the main building. From afar the world sees "…_lod1"
  [2] = Model("house_a", 0.06, 2, 2, 2),
  [3] = Model("house_b", 0.06, 2, 2, 2),
  [4] = Model("citywall", 1, 1, 55, 55),
  [5] = Model("watchtower", 0.05, 2, 2, 2),
  [6] = Model("garden_oak", 0.15, 3, 2, 2),
  [7] = Model("cottage", 0.06, 2, 2, 2),
  [8] = Model("mill", 0.06, 2, 2, 2),
  [9] = Model("chapel", 0.06, 2, 3, 3),
  [10] = Model("field", 0.06, 3, 3, 3),
  [11] = Model("market", 0.06, 2, 6, 6),
}

models[1].inCityScale = 2.1   -- the keep towers over the houses

-- A road tile has a model for each set of neighbours, which are the sums of 2, 4, 8 and 16
-- (Client.BuildingAroundType). Here all look the same: the ground shows a road's pattern.
local roadType, roads = 52, {}
for neighbours = 0, 30, 2 do
  roads[neighbours] = 5200 + neighbours
  models[roads[neighbours]] = Model("road", 1, 3, 1, 1)
end

function GetModelNatvInfo(model) return models[model] end
function GetRoadModelAroundTypeConfig() return { [roadType] = roads } end

-- Types of buildings that join their neighbours like roads, and those around which the land isn't coloured.
function CheckAutoChangeRoadByType() return { roadType } end
function GlobalConfig.GetDontShowLoadEffectBuildingList() return { 60 } end

-- Heights of the camera. Above the first one, a city shows as one model of itself. From the second one on, models that stand
-- for castles and cities grow. Below the first height the client would let a city's houses gather in its keep, and grow as the
-- camera rises; in this game they keep their places.
function GlobalConfig.GetBigWorldMaxExpandCityHeight() return 16 end
function GlobalConfig.GetReplaceModelCameraHeight() return 26 end
Client.Replace(Client.CastleManager, "UpdateCastleExpandProcess", function(castles) castles.cityExpandProcess = 0 end)
