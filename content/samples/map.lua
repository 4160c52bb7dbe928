-- The camera crosses the world map and sees it from high up, a castle's place is held, a level map opens,
-- and the player leaves the world and comes again:
--   ./run --step 0.05 --script content/samples/map.lua
-- It says among others, in this order:
--   Blocks 0 1 10 11 with 3 Tree; the ground is 4 land
--   New places: 1001 at once, 1003
--   It moves east, across a border
--   Blocks 1 2 11 12 with 2 Deer, 14 Oak, 1 Rock
--   the ground is 2 page0
--   the ground is 2 page1
--   the ground is 2 page2
--   Blocks 0 1 10 11 with 3 Tree
--   A castle takes the place of a tree
--   Blocks 0 1 10 11 with 1 Tree
--   The castle has gone
--   Blocks 0 1 10 11 with 3 Tree
--   Level 3 lies at 1050, 1050
--   The player leaves the world
--   Blocks 0 1 10 11 with 3 Tree
local Vec3, Keys = Client.engine.Vec3, Client.LuaEventKey
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local home = GetPlayerPos()

local function Map() return Client.MapManager.Instance end

-- The rules hear of empty places, where they put what they like.
local places = {}   -- empty places that came into view since they were told last
World.events[Keys.EmptyActorSpwans] = function(...)
  for _, place in ipairs { ... } do places[#places + 1] = place.UserData end
end
World.events[Keys.EmptyActorSpwan] = function(name) places[#places + 1] = name .. " at once" end

-- "3 oak, 1 rock", in the order of the names.
local function Count(names)
  local counts, kinds = {}, {}
  for _, name in ipairs(names) do
    if not counts[name] then kinds[#kinds + 1] = name end
    counts[name] = (counts[name] or 0) + 1
  end
  table.sort(kinds)
  for i, kind in ipairs(kinds) do kinds[i] = counts[kind] .. " " .. kind end
  return #kinds > 0 and table.concat(kinds, ", ") or "nothing"
end

local function Actors()
  local kinds = {}
  World.EachActor(function(actor) kinds[#kinds + 1] = actor.MapActorTypeName end)
  return Count(kinds)
end

-- What the last frame drew below everything else: the blocks' own land, or pages of one of three levels.
-- Where neither is there yet, the plain world shows.
local function Ground()
  local parts = {}
  local camera
  for _, line in ipairs(Client.engine.Rendering.record()) do
    camera = line:match("^%S.*") or camera
    local names = camera == "Main Camera" and line:match("draw Surface: (.*)") or ""
    for name in names:gmatch("[^,%s]+") do
      name = name:gsub("%(Clone%)", "")
      if name == "land" or name:find("^page") then parts[#parts + 1] = name end
    end
  end
  return Count(parts)
end

local function Look()
  local blocks = {}
  for id in pairs(Map():GetAllRenderMaps()) do blocks[#blocks + 1] = id end
  table.sort(blocks)
  Say("  Blocks %s with %s; the ground is %s", table.concat(blocks, " "), Actors(), Ground())
  table.sort(places)
  if #places > 0 then Say("  New places: %s", table.concat(places, ", ")) end
  places = {}
end

local function GlideTo(height)
  local there = false
  Client.BigWorldManager.Instance:MoveCameraToHeight(height, function() there = true end, nil)
  while not there do Frames(1) end
  Seconds(2)
end

local function MoveTo(x, z, height)
  Client.CameraManager.Instance:MoveBigWorldCamera(Vec3(x, 0, z), true)
  GlideTo(height)
end

local function Travel()
  Say("The camera stands over the player's city, where four blocks meet")
  GlideTo(28)
  Look()
  Say("It moves east, across a border")
  MoveTo(1020, 440, 28)
  Look()
  Say("It moves north, across another one")
  MoveTo(1020, 560, 28)
  Look()
  for _, height in ipairs { 75, 120, 190, 28 } do
    Say("It goes to a height of %d", height)
    GlideTo(height)
    Look()
  end
end

-- Trees give way to a castle, and come back when it goes.
local function Hold()
  Say("The player is at home again")
  MoveTo(home.x, home.y, 28)
  Look()
  local tile, place, nearest = nil, nil, math.huge
  World.EachActor(function(actor, itsTile)
    local there = actor:GetPosition()
    local away = (there.x - home.x) ^ 2 + (there.z - home.y) ^ 2
    if away < nearest then tile, place, nearest = itsTile, there, away end
  end)
  Say("A castle takes the place of a tree")
  Map():SetActorBlockFlag(tile, 3, true)
  while not Map():IsTileOccupied(tile) do Frames(1) end
  local castle = Game.Show("models/prefabs/watchtower", place)
  Seconds(2)
  Look()
  Say("The castle has gone")
  castle:Destroy()
  Map():SetActorBlockFlag(tile, 3, false)
  while Map():IsTileOccupied(tile) do Frames(1) end
  Seconds(1)
  Look()
end

local function Level()
  Say("A level map opens")
  local there
  Client.BigWorldManager.Instance:LoadLevel(3, Vec3(1000, 0, 1000), function(id) there = id end)
  while not there do Frames(1) end
  MoveTo(1050, 1050, 190)   -- from up there the whole level is seen
  local ground = Client.engine.SceneObject.find("Level" .. there):transform():position()
  Say("  Level %d lies at %.0f, %.0f", there, ground.x, ground.z)
  Client.BigWorldManager.Instance:UnLoadLevel(3)
  Frames(2)
  Say("  It has closed: %s", Client.engine.SceneObject.find("Level" .. there) == nil)
  MoveTo(home.x, home.y, 28)
end

local function LeaveAndComeAgain()
  Say("The player leaves the world")
  World.Close()
  Seconds(1)
  Say("He comes again")
  World.Open()
  while not World.ready do Frames(1) end
  Seconds(1)
  GlideTo(28)
  Look()
end

Client.TaskManager.CreateTask(function()
  World.Await()
  for _, part in ipairs { Travel, Hold, Level, LeaveAndComeAgain } do part() end
  Client.SDKManager.Instance:QuitGame()
end)
