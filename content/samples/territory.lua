-- Two alliances hold land on the world map, and the player drags a castle across a border:
--   ./run --step 0.05 --script content/samples/territory.lua
-- It says among others, in this order:
--   1 of our blocks are cut off
--   OOOOO..ooTTTTTTT
--   A block links ours
--   OOOOOOOOOTTTTTTT
--   turns to 1.0, 0.8, 0.2
--   The castle may stand at 400
--   area lines, preview line
--   The castle may not stand at 620
--   2 of our blocks are cut off
--   ooooTTTTTTT
local Vec3, Color, Keys = Client.engine.Vec3, Client.engine.Color, Client.LuaEventKey
local land = Client.TerritoryManager.Instance
local cell = GlobalConfig.GetTerritorySize()
local ours, theirs = 7, 9           -- two alliances; the player is in the first
local red, blue, gold = 0, 1, 2     -- places in the list of colours
local castle                        -- x of the one that is dragged
local Say, Frames = Game.Say, Game.Frames

local calculated
World.events[Keys.TerritoryBlockCalEnd] = function(inactive)
  if inactive ~= calculated then Say("  %d of our blocks are cut off", inactive) end
  calculated = inactive
end
World.events[Keys.TerritoryPosValidChange] = function(valid)
  Say("  The castle %s at %d", valid and "may stand" or "may not stand", castle)
end

-- The land around the player's home: O ours, T theirs, small where it reaches no starter block.
local function Map()
  for z = 28, 20, -1 do
    local row = {}
    for x = 18, 40 do
      local placeX, placeZ = (x + 0.5) * cell, (z + 0.5) * cell
      local owner = land:GetBlockUnionUid(placeX, placeZ)
      local letter = owner == ours and "o" or owner == theirs and "t" or "."
      row[#row + 1] = land:GetActiveBlockUnionUid(placeX, placeZ) ~= 0 and letter:upper() or letter
    end
    Say("    %s", table.concat(row))
  end
end

-- A block as the server tells of it. One without a version is still being built.
local function Block(owner, x, z, size, color, version, isStarter)
  return { unionUid = owner, centerX = x, centerZ = z, size = size, colorIndex = color,
    version = version, isStarter = isStarter }
end

-- Tells of a line that gets another colour, which the record of the frame doesn't.
local function Watch(_, line, color)
  Say("  Line %d turns to %.1f, %.1f, %.1f", line, color.r, color.g, color.b)
end

local function Blocks()
  Say("The server tells whose land is whose")
  land:InitData { Color(0.8, 0.1, 0.1, 1), Color(0.1, 0.2, 0.9, 1), Color(1, 0.8, 0.2, 1),
    Color(0.5, 0.5, 0.5, 1), Color(0.2, 1, 0.2, 1), Color(1, 0, 0, 1) }
  land:SetPlayerData(ours, 1)
  land:InitBlocks({
    Block(ours, 24, 24, 5, red, 10, true), Block(ours, 30, 23, 3, red, 12, false),
    Block(theirs, 34, 24, 7, blue, 11, true),
  }, { Block(ours, 24, 28, 3, red, 0, false) })
  Frames(30)
  Map()

  Say("A block links ours")
  land:CreateBlock(ours, 28, 24, 3, red, 13, false)
  Frames(10)
  Map()

  Say("Our colour is gold from now on")
  Client.Replace(Client.MapAreaLineManager, "UpdateAreaLine", Watch)
  land:ChangeUnionFlagColor(ours, gold)
  Frames(2)
  Client.Replace(Client.MapAreaLineManager, "UpdateAreaLine", nil)
end

-- The meshes that the last frame drew.
local function Drawn()
  local meshes = {}
  for _, line in ipairs(Client.engine.Rendering.record()) do
    local mesh = line:match("draw (.* lines?) with")
    if mesh and not meshes[mesh] then
      meshes[mesh] = true
      table.insert(meshes, mesh)
    end
  end
  Say("  The camera sees: %s", table.concat(meshes, ", "))
end

local function Castle()
  Say("The player drags a castle to the east")
  land.AreaValidType = Client.TerritoryManager.EAreaValidType.OutAndLink
  for x = 18 * cell, 40 * cell, 5 do
    castle = x
    land:IsWorldPosValid(false, Vec3(x, 0, 21 * cell), 4, true)
    if x == 18 * cell then land:CreateTempBlock(x, 21 * cell, false, 3, 3 * cell, true, gold) end
    Frames(1)
    if x == 28 * cell then Drawn() end
  end
  land:DelTempBlock(true)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  coroutine.yield(Client.TaskManager.WaitOneSecond)   -- until the rest of the sample is silent
  coroutine.yield(Client.TaskManager.WaitOneSecond)
  Blocks()
  Castle()
  Say("Our first block is gone")
  land:DelBlock(24, 24)
  Frames(10)
  Map()
  Client.SDKManager.Instance:QuitGame()
end)
