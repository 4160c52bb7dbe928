-- The camera crosses the world map and sees it from high up, a castle's place is held, a level map opens,
-- and the player leaves the world and comes again:
--   ./run --step 0.05 --script content/samples/map.lua
-- It says among others, in this order:
--   Blocks
local Vec2, Vec3, Keys = Client.engine.Vec2, Client.engine.Vec3, Client.LuaEventKey
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local cameras = Client.CameraManager.Instance

-- The rules hear of empty places, where they put what they like.
local places = {}   -- that came into view since they were told last
World.events[Keys.EmptyActorSpwans] = function(...)
  for _, place in ipairs { ... } do places[#places + 1] = place.UserData end
end
World.events[Keys.EmptyActorSpwan] = function(name) places[#places + 1] = name .. " at once" end

local function Actors()
  local counts, kinds = {}, {}
  World.EachActor(function(actor)
    local kind = actor.MapActorTypeName
    if not counts[kind] then kinds[#kinds + 1] = kind end
    counts[kind] = (counts[kind] or 0) + 1
  end)
  table.sort(kinds)
  for i, kind in ipairs(kinds) do kinds[i] = counts[kind] .. " " .. kind end
  return #kinds > 0 and table.concat(kinds, ", ") or "nothing"
end

-- What the last frame drew below everything else.
local function Ground()
  local names, found = {}, {}
  for _, line in ipairs(Client.engine.Rendering.record()) do
    print(line)
  end
  return table.concat(names, ", ")
end

local function Look()
  local blocks = {}
  for id in pairs(Client.MapManager.Instance:GetAllRenderMaps()) do blocks[#blocks + 1] = id end
  table.sort(blocks)
  Say("  Blocks %s; on them %s", table.concat(blocks, ", "), Actors())
  Say("  The ground: %s", Ground())
  if #places > 0 then Say("  New places: %s", table.concat(places, ", ")) end
  places = {}
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent
  Look()
  Client.SDKManager.Instance:QuitGame()
end)
