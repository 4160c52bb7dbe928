-- The maze of the shooting game: a board whose tiles are levels. A tap enters one, and the heroes go on as they have
-- left the last, with its treasure. What coins they find there, the market takes.
Maze = Maze or { tiles = {
  yard = { level = 11, treasure = 100101, coins = 20 }, burrow = { level = 12, treasure = 101601, coins = 40 },
} }

local Keys, scenes = Client.LuaEventKey, Client.GameSceneManager.Instance

function Maze.Open()
  World.Close()
  World.Travel("scenes/maze", function()
    World.ShowSquare(false)
    Maze.board = Client.engine.SceneObject.find("MazeBoard"):transform()
    for name, tile in pairs(Maze.tiles) do
      Client.ShootMazeTileColorHelper.ChangeTileDark(Maze.board:find(name), tile.isDone)
      local sign = Maze.board:find(name .. " sign"):object():component("WorldText")
      if tile.isDone then sign.text = sign.text .. ": won" end
    end
    Client.engine.SceneObject.find("MazeFingers/leave"):component("UButton"):AddListener(World.Open)
    if Maze.news then Client.engine.SceneObject.find("MazeFingers/title"):component("TextView").text = Maze.news end
    Maze.news = nil
    Client.TaskManager.CreateTask(function()
      while next(UIManager.leaving) do Game.Frames(1) end   -- the world's panel is still on its way out
      World.Arrive()
    end)
  end)
end
function Maze.Close()
  Maze.board = nil
  scenes:UnLoadScene("scenes/maze")
end

-- Whether the heroes are in the last level that is left: whoever wins it has won the maze, which then begins anew.
function Maze.IsLast()
  local isLast = true
  for _, tile in pairs(Maze.tiles) do isLast = isLast and (tile.isDone or tile == Maze.entered) end
  return isLast
end

local function Leave(tile)
  Maze.run, tile.isDone = Shooter.run, Shooter.run ~= nil
  if Maze.run then
    table.insert(Maze.run.gifts, 1, tile.treasure)
    Market.Earn(tile.coins)
  end
  local isOver = Maze.IsLast()
  Maze.entered = nil
  Maze.news = not Maze.run and "Lost! All begins anew"
    or string.format(isOver and "All is won, and %d coins!" or "Won %d coins! Go on", tile.coins)
  if isOver or not Maze.run then   -- all is won, or the heroes have fallen: the maze begins anew
    Maze.run = nil
    for _, one in pairs(Maze.tiles) do one.isDone = false end
  end
  Maze.Open()
end

World.events[Keys.ShootMazeClickTile] = function(_, place)
  local tile = Maze.board and place and Maze.tiles[place:name()]
  if not tile or tile.isDone then return end
  Maze.Close()
  Maze.entered = tile
  Shooter.Enter(tile.level, nil, Maze.run, function() Leave(tile) end)
end

-- The board follows the finger, but stays in view.
World.events[Keys.ShootMazeDrag] = function(_, pixels)
  if not Maze.board then return end
  local camera, place = Client.engine.SceneObject.find("MazeCamera"):component("Camera"), Maze.board:position()
  local unit = camera:worldToScreen(place + Client.engine.Vec3(1, 0, 0)).x - camera:worldToScreen(place).x
  local x = place.x + pixels / unit
  Maze.board:setPosition(Client.engine.Vec3(math.max(-5, math.min(5, x)), 0, 0))
end
World.events[Keys.ShootMazeDragStart] = function() end
World.events[Keys.ShootMazeDragEnd] = function() end
