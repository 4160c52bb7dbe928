-- The levels of the shooting game, and what the player reads in them.
Shooter = Shooter or { news = {}, steps = {}, levels = {}, talks = {}, skillTexts = {}, giftTexts = {}, offers = {} }

local function Fill(known, records)   -- changed records take the old ones' places when this module runs again
  for key, record in pairs(records) do known[key] = record end
end

local ids = {}
local function Level(id, name)
  if ids[id] then Client.Logger.TellSlip("Two levels have the id " .. id .. ", which leads only into the first") end
  ids[id] = true
  return {
    id = id, auto = true, scenePath = "models/prefabs/shoot_yard", maxTime = 180, power = 80, enablePhysics = true,
    mapInfoConfigPath = "Asset/shoot_" .. name .. "_layout", mapEventConfigPath = "Asset/shoot_" .. name .. "_events",
    navmeshDataPath = "models/prefabs/shoot_yard_navmesh", boxcolliderPath = "models/prefabs/shoot_yard_walls",
    sceneMusicPath = "audio/shooting_game_music",
    difficultyParam = 1, useWeaponsIdList = { 1001, 1002 }, heroIdList = { 2001, 2002 }, heroLevelList = { 1, 1 },
    heroSkillIdList = { { 100002, 100101, 100501, 101301, 102501 }, {} }, propertyIdList = {},
  }
end
Fill(Shooter.levels, {   -- heroes would never fall in a level with the id 1
  Level(11, "yard"),     -- has beetles, a gate and a walker behind it
  Level(12, "burrow"),   -- has three waves, and the mother of all beetles
})

-- What heroes say in a level, by the numbers that its script has for it.
Fill(Shooter.talks, {
  "Beetles! There is a launcher in the yard.",
  "Something big is coming.",
  "They come out of the ground. Stay together!",
})

-- The texts of the hero's skill buttons: a skill's name, and what the player reads while he aims it or holds its
-- button.
Fill(Shooter.skillTexts, {
  [100002] = { "Tower", "a turret that fights beside you" },
  [100101] = { "Mine", "blows up the first who comes near" },
  [100501] = { "Dash", "cuts through all on your way, and back" },
  [101301] = { "Chain shot", "leaps from enemy to enemy" },
  [102501] = { "Burst", "strikes all around you" },
})

-- The names of gifts and what they do: weapons that fire by themselves, and what strengthens the hero or these.
Fill(Shooter.giftTexts, {
  [300101] = { "Blades", "circle around you, and cut whoever comes near" },
  [300201] = { "Lightning", "strikes your enemies from the sky" },
  [300301] = { "Burning trail", "The ground burns where you have run" },
  [300701] = { "Rockets", "look for the strongest enemy themselves" },
  [300801] = { "Force field", "hurts all who stand near you" },
  [301101] = { "Boomerangs", "fly through everybody, and come back" },
  [301601] = { "Stronger shots", "Each of your hits counts more" },
  [301701] = { "More health", "You stand more before you fall" },
  [302001] = { "Shorter pauses", "Your gifts strike more often" },
  [302101] = { "First aid", "heals you now and then" },
})
Fill(Shooter.offers, {   -- gifts in the order in which they are offered; the player takes one of each three
  { 300201, 300101, 300701 }, { 302001, 301601, 301701 }, { 301101, 300801, 300301 }, { 301601, 302101, 302001 },
})
