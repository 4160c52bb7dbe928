-- The ways of armies over the map. They lead round lakes, and round all towns and other places.
Ways = Ways or {}

local Vec2 = Client.engine.Vec2

function Ways.Distance(from, to)
  local way = to - from
  return math.sqrt(way.x ^ 2 + way.y ^ 2)
end
function Ways.Length(way)
  local length = 0
  for i = 2, #way do length = length + Ways.Distance(way[i - 1], way[i]) end
  return length
end

-- Visits all places, with how much ground they take from their middle on. No army crosses it.
Ways.walls = 4       -- how far the corners of a city's walls are from its middle
local houses = 3.3   -- how far other places reach
local function EachTown(visit)
  if City.home then visit(City.home, Ways.walls) end
  for _, known in pairs(Castles.known) do visit(known.place, known.model and houses or Ways.walls) end
end

-- Whether no army may stop there: amid houses, or right behind them, where the player's finger would meet the town.
function Ways.IsTaken(place)
  local isTaken = false
  EachTown(function(town, ground)
    local x, z = place.x - town.x, place.y - town.z
    isTaken = isTaken or x ^ 2 + z ^ 2 < ground ^ 2 or math.abs(x) < ground - 0.7 and z > 0 and z < 1.7 * ground
  end)
  return isTaken
end

-- The place itself, or the nearest one beside the town on whose ground it lies.
function Ways.Beside(place)
  EachTown(function(town, ground)
    local middle = Vec2(town.x, town.z)
    local away = Ways.Distance(middle, place)
    if away > 0.1 and away < ground then place = middle + (place - middle) * (1.01 * ground / away) end
  end)
  return place
end

-- Where a straight way meets the ground of a town, and where it leaves it, as parts of its length. None when the way is
-- free, or begins or ends in the middle of the town.
local function Meet(from, to, town, ground)
  local wayX, wayY, x, y = to.x - from.x, to.y - from.y, town.x - from.x, town.z - from.y
  local square = math.max(wayX ^ 2 + wayY ^ 2, 0.01)
  local middle, aside = (x * wayX + y * wayY) / square, (x * wayY - y * wayX) ^ 2 / square
  if aside >= ground ^ 2 or x ^ 2 + y ^ 2 < 1 or (x - wayX) ^ 2 + (y - wayY) ^ 2 < 1 then return end
  local half = math.sqrt((ground ^ 2 - aside) / square)
  local enters, leaves = math.max(middle - half, 0), math.min(middle + half, 1)
  if (leaves - enters) * math.sqrt(square) > 0.1 then return enters, leaves end
end

-- The corners of a way round a town, from one place at its edge to another.
local function Bend(enters, leaves, town, ground)
  local function Angle(place) return math.atan(place.y - town.z, place.x - town.x) end
  local first, corners = Angle(enters), {}
  local turn = (Angle(leaves) - first + math.pi) % (2 * math.pi) - math.pi
  local steps = math.max(math.ceil(math.abs(turn) / (math.pi / 4)), 1)
  for step = 0, steps do
    local angle = first + turn * step / steps
    corners[step + 1] = Vec2(town.x + math.cos(angle) * ground, town.z + math.sin(angle) * ground)
  end
  return corners
end

-- The corners of a way, with its two ends. From the middle of a town it begins outside the walls.
function Ways.Find(here, goal)
  local plain = Client.BigWorldManager.Instance:GetNavigationPath(here, goal)
  if #plain < 2 then plain = { here, goal } end
  EachTown(function(town, ground)
    if (town.x - here.x) ^ 2 + (town.z - here.y) ^ 2 > 1 then return end
    local first = Ways.Distance(here, plain[2])
    if first > ground then plain[1] = here + (plain[2] - here) * (ground / first) end
  end)
  local way = { plain[1] }
  for i = 2, #plain do
    local from, to, bends = plain[i - 1], plain[i], {}
    EachTown(function(town, ground)
      local enters, leaves = Meet(from, to, town, ground)
      if not enters then return end
      local corners = Bend(from + (to - from) * enters, from + (to - from) * leaves, town, ground)
      table.insert(bends, { after = enters, corners = corners })
    end)
    table.sort(bends, function(one, other) return one.after < other.after end)
    for _, bend in ipairs(bends) do table.move(bend.corners, 1, #bend.corners, #way + 1, way) end
    table.insert(way, to)
  end
  return way
end
