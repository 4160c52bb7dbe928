-- A level of the shooting game. The player's fingers steer and fire, then the battle goes on by itself:
--   ./run --step 0.05 --seconds 60 --script content/samples/shooter.lua
-- It prints births, kills, drops, the progress of the task, and what each weapon has dealt. It says among others,
-- in this order:
--   The level is ready
--   The scout walks to
--   The task is done
--   The walker comes
--   The level is won
local Vec2, Input = Client.engine.Vec2, Client.engine.Input
local Say, Frames = Game.Say, Game.Frames
local game = Client.Vorn.ShootingGame
local level

-- Each run draws the same numbers.
Client.engine.Random.restart(1)

local function Await(condition)
  while not condition() do Frames(1) end
end

local function WhatHappens()
  Client.Replace(game.CharacterManager, "AddChaStateInList", function(self, character)
    Say("%s is born", character.characterInfo.name)
    self["AddChaStateInList"](self, character)
  end)
end

Client.TaskManager.CreateTask(function()
  Await(function() return World.ready end)
  local ready
  Shooter.Enter(1, function() ready = true end)
  Await(function() return ready end)
  level = game.ShootGameManager.Instance
  Say("The level is ready")
  Frames(2)

  local stick = Input.press(Vec2(300, 300))
  Input.move(stick, Vec2(300, 420))
  Frames(20)
  Input.lift(stick)
  local place = level:GetPlayer().transform:position()
  Say("The scout walks to %.1f, %.1f", place.x, place.z)
end)
