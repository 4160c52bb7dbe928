-- What stands in cities.

-- A model: how large it is drawn, which yields when buildings get in each other's way while the city grows
-- (the higher number), and the cells that it covers.
local function Model(name, scale, priority, width, depth)
  return { skin = "models/prefabs/" .. name, rotate = 0, scale = scale, inCityScale = 1, priority = priority,
    space = { 0, width, depth } }
end

local models = {
  [1] = Model("keep", 0.95, 1, 4, 4),      -- the main building. From afar the world sees "…_lod1"
  [4] = Model("citywall", 1, 1, 55, 55),
}
models[1].inCityScale = 2.1   -- the keep towers over the houses

-- The town of the sample. Each letter stands on 3 x 3 of the city's 55 x 55 cells, and # is a road, which leads to the
-- gate. The keep is in the middle. Dots and spaces leave room for what is larger.
City = City or { buildings = {}, taps = { "Your keep" } }   -- buildings by letter, taps by the model's number
City.plan = City.plan or {
  "ffwoabcoaobcabowf",
  "ffoabocbaocobacof",
  "ao#############ob",
  "ba#cab#cab#wac#ac",
  "oc#boa#boc#aob#bo",
  "ab#############ab",
  "co#oca#oho#aco#oc",
  "ba#bob#   #bob#ab",
  "ao#cm.#   #cac#oa",
  "bc#a..#   #tob#cb",
  "oa#############ao",
  "ab#obc#cob#cob#ba",
  "ca#boa#oac#bac#ob",
  "oc#aob#bob#cob#ca",
  "ba#############ao",
  "ffocabob#bocaboff",
  "ffwoacoa#aobcofff",
}

-- Its buildings: the letter in the plan, a free number for the model, this model as above, the cells that it takes each way,
-- and what a tap on it tells the player, or does.
local letters = { ["#"] = true, ["."] = true, [" "] = true }   -- those that are taken
local function Building(letter, number, name, scale, priority, size, tap)
  local taken = letters[letter] and "letter " .. letter or models[number] and "model number " .. number
  if taken then
    Client.Logger.TellSlip(string.format("The %s is taken already, and what had it becomes a %s, too: take a free one",
      taken, name))
  end
  letters[letter] = true
  models[number] = Model(name, scale, priority, size, size)
  City.buildings[letter], City.taps[number] = { model = number, size = size }, tap
end
Building("a", 2, "house_a", 0.06, 2, 2, "A house")
Building("b", 3, "house_b", 0.06, 2, 2, "A house")
Building("c", 7, "cottage", 0.06, 2, 2, "A cottage")
Building("t", 5, "watchtower", 0.05, 2, 2, "A watchtower")
Building("o", 6, "garden_oak", 0.15, 3, 2, "An old oak")
Building("w", 8, "mill", 0.06, 2, 2, "A mill")
Building("h", 9, "chapel", 0.06, 2, 3, "The chapel")
Building("f", 10, "field", 0.06, 3, 3, "A field")
Building("m", 11, "market", 0.06, 2, 6, function() Market.Open() end)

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
