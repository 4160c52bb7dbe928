-- The maze of the shooting game. A finger taps two tiles of its board, one after the other, and drags the board in
-- between. Each tile is a level, which the heroes fight by themselves; they enter the second one as they have left the
-- first, with their gifts and its treasure:
--   ./run --step 0.05 --seconds 200 --script content/samples/maze.lua
-- It says among others, in this order:
--   The tile yard is tapped
--   Gifts: 300201
--   The level is won
--   The tile yard is dark
--   The board is dragged
--   The tile burrow is tapped
--   Gifts: 100101
--   The level is won
--   The world is ready
require("Game/ShooterReport")
local Vec2 = Client.engine.Vec2
local Say, Frames = Game.Say, Game.Frames

local function Await(condition)
  while not condition() do Frames(1) end
end
local function Level() return Client.Vorn.ShootingGame.ShootGameManager.InstanceIfAlive() end

local function OnScreen(tile)
  local camera = Client.engine.SceneObject.find("MazeCamera"):component("Camera")
  local point = camera:worldToScreen(Maze.board:find(tile):position())
  return Vec2(point.x, point.y)
end
local function Fight(tile)
  Say("The tile %s is tapped", tile)
  Game.Tap(OnScreen(tile))
  Await(function() return Shooter.title end)
  Client.engine.Random.restart(1)   -- each run draws the same numbers
  Level():ChangeAutoBattle()
  while not Maze.board do
    if Level() and Shooter.title then ShooterReport.Watch() end
    Frames(1)
  end
end

Shooter.ended = ShooterReport.Finish
Client.TaskManager.CreateTask(function()
  World.Await()
  Maze.Open()
  Await(function() return Maze.board end)
  Game.Seconds(2)   -- time for a look at the board
  Fight("yard")
  for name, tile in pairs(Maze.tiles) do
    if tile.isDone then Say("The tile %s is dark", name) end
  end
  Game.Seconds(1)
  Game.Drag(Game.Spot(0.31, 0.28), Game.Spot(0.47, 0.28))
  Say("The board is dragged to %.1f", Maze.board:position().x)
  Game.Seconds(1)
  Fight("burrow")
  Maze.Close()
  World.Open()
  Await(function() return World.ready end)
  Client.SDKManager.Instance:QuitGame()
end)
