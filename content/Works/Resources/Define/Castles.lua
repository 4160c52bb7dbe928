-- What the client asks about castles. Their kinds are the rules' own; only 101, a player's city, is fixed. Ground
-- is counted in steps of 4 units.
function GetIntGlobalOption(name)
  return ({ lod_city_switch = 4 })[name] or 0   -- the band from which the models of whole castles grow
end

-- How far each kind reaches from its middle as it is drawn from the highest place: cities (101), towers (102), and the rest.
function GlobalConfig.GetCastleViewHalfSize(kind) return ({ [101] = 9.5, [102] = 4 })[kind] or 6 end

-- The ground that each kind of castle keeps free, and the same while the player places it.
function GetPlaceCastleArenaConfig()
  local ground = { { 101, 3, 4 }, { 102, 2, 3 } }
  for kind = 103, 108 do ground[#ground + 1] = { kind, 2, 3 } end   -- the places of Define/Lands.lua
  return ground
end
function GetCityLocationCollision(kind, tab) return nil end   -- size and model of the ground, where it is no usual one

-- The tutorial, and the ground of the city that it may hide: its first cell, and how many follow to each side.
function CheckNewGuideFinish() return true end
function GlobalConfig.GetBuilderOutAreaIndex() return 1512 end
function GlobalConfig.GetBuilderOutAreaSize() return 5 end
