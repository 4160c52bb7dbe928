-- Three walkers cross the square: scene objects from the client's stock, moved by timed actions.
Parade = Parade or { moves = {} }   -- walks that are under way, by row

local Vec3 = Client.engine.Vec3
local moves = Parade.moves

local function SendWalker(row)
  local nodes = Client.NodeObjectManager.Instance
  local walker = nodes:Spawn()
  local move = Client.GameAction.TranslationAction()
  move.From = Vec3(0, 0, row)
  move.To = Vec3(10, 0, row)
  move.Delay = 0.2 * row   -- seconds until the walker starts
  move.OnValueChangedHanler = function() walker:transform():setPosition(move.Current) end
  move.CallBack = function()
    print("Walker " .. row .. " has crossed the square")
    nodes:Close(walker)
    moves[row] = nil
    move:Destroy()   -- the move lets go of these functions
  end
  move:Start()
  moves[row] = move
end

-- Tells where the middle of the screen meets the ground.
local function LookAtGround()
  local camera = Client.engine.SceneObject.find("Camera"):component("Camera")
  local place = Client.GameUtility.ConvertScreenToTerrianPos(camera, Client.GameDefine.ScreenCenter)
  print(string.format("The camera looks at %.1f, %.1f, %.1f", place.x, place.y, place.z))
end

function Parade.Start()
  LookAtGround()
  Client.NodeObjectManager.Instance:Preload(100)   -- an earlier stock went with its scene
  for row = 1, 3 do SendWalker(row) end
end

function Parade.Update(seconds)
  for row = 1, 3 do
    if moves[row] then moves[row]:Tick(seconds) end
  end
end
