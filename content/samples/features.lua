-- The record of a frame tells what single features of the pipeline draw. With --record a file has it, too:
--   ./run --step 0.02 --script content/samples/features.lua
-- It says among others, in this order:
--   Color Grading LUT: 1 draws
--   FurRender: 20 draws
--   draws into reflection
--   Cat, Dog
--   PerObjectShadowPass: 2 draws into _PerObjectShadowAtlas
--   PerObjectShadowResolvePass: 1 draws into screen
--   sky: 1 draws into capture
--   Picture 7 is 100 x 100
--   sky: 1 draws into screen
local Say, Frames = Game.Say, Game.Frames

-- What one pass of a camera has drawn in the last frame: the pass's name, then its steps. Empty without such a pass.
local function Lines(camera, pass)
  local lines, drawing, inside = {}, nil, false
  for _, line in ipairs(Client.engine.Rendering.record()) do
    local indent = #line:match("^ *")
    if indent == 0 then drawing = line end
    if indent <= 2 then inside = drawing == camera and line:find(pass, 3, true) == 3 end
    if inside then lines[#lines + 1] = line end
  end
  return lines
end

local function Tell(camera, pass)
  local lines = Lines(camera, pass)
  print(lines[1] or "  Nothing is drawn for it")
  if #lines > 1 then print(lines[#lines]) end
end

Client.TaskManager.CreateTask(function()
  local main, bake = "Main Camera", "Color Grading LUT"
  while #Lines(main, bake) == 0 do Frames(1) end
  Say("The texture that grades the colours is worked out")
  Tell(main, bake)
  Frames(1)
  Say("From then on it is only used")
  Tell(main, bake)
  Tell(main, "grading")

  World.Await()
  local there, home = false, GetPlayerPos()
  Client.GameSceneManager.Instance:LoadAdditionScene("scenes/features", true, function() there = true end)
  while not there do Frames(1) end
  Frames(2)
  local scene = Client.engine.SceneObject.find("Features")
  scene:transform():setPosition(Client.engine.Vec3(home.x, 0.02, home.y))   -- the scene's lake lies over the path
  Client.engine.SceneObject.find("Meadow"):setActive(false)   -- no grass grows on the lake
  Frames(2)
  Say("A cat wears fur")
  Tell(main, "FurRender")
  Say("A lake reflects it and a dog")
  Tell("refCamera", "opaque")
  Say("Both animals have sharp shadows of their own, which darken the picture in one draw")
  print(Lines(main, "PerObjectShadowPass")[1])
  print(Lines(main, "PerObjectShadowResolvePass")[1])

  local picture = Client.engine.SceneObject.find("Features/Picture")
  picture:component("RenderCameraToTexture"):RenderFrameToTexture(7, function(tag)
    local texture = picture:component("RawImage").texture
    Say("Picture %d is %d x %d", tag, texture.width, texture.height)
  end)
  Frames(2)
  Say("One frame goes into a picture, too")
  Tell(main, "sky")
  Frames(1)
  Say("The next one is only on the screen")
  Tell(main, "sky")
  Game.Seconds(2)
  Client.SDKManager.Instance:QuitGame()
end)
