-- Fingers press the five components that make parts of a screen draggable:
--   ./run --step 0.02 --script content/samples/drags.lua
-- It says among others, in this order:
--   A slider was dragged 200 across
--   The page turns right
--   Army 42 leaves the list
--   Clicked
local Vec2, Vec3, Input = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input
local Say, Frames, Drag = Game.Say, Game.Frames, Game.Drag

-- Finds an object of the scene "drags" by its path.
local function Find(path) return Client.engine.SceneObject.find("Drags/" .. path) end
local function Part(path, class) return Find(path):component(class) end
-- Where the screen shows a point of the scene, which is made for 1920 x 1080 and stands in the middle.
local function At(x, y)
  return Game.Spot(0.5, 0.5) + Vec2(x - 960, y - 540) * Client.engine.SceneObject.find("Drags"):transform():localScale().x
end
local function Scrolled(path)
  local place = Part(path, "ScrollArea"):position()
  return string.format("%.2f, %.2f", place.x, place.y)
end

local function Slider()
  local slider, steps = Part("Slider", "UDragComponent"), { across = 0, up = 0 }
  local knob = Find("Slider/knob"):transform()
  slider:AddHorListener(function(step)
    steps.across = steps.across + step
    knob:setLocalPosition(Vec3(math.min(steps.across, 160), 0, 0))
  end)
  slider:AddVerListener(function(step) steps.up = steps.up + step end)
  slider:AddEndDragListener(function()
    Say("A slider was dragged %.0f across and %.0f up", steps.across, steps.up)
  end)
  Drag(At(1200, 700), At(1400, 720))
end

local function Landscape()
  local landscape = Part("Landscape", "UDragPanel")
  landscape.turnLeft = function() Say("  The page turns left") end
  landscape.turnRight = function() Say("  The page turns right") end
  local function Layers()
    local hills, trees = Find("Landscape/Hills"):transform(), Find("Landscape/Trees"):transform()
    Say("  The hills stand at %d, the trees at %d",
      math.floor(hills:localPosition().x + 0.5), math.floor(trees:localPosition().x + 0.5))
  end
  Say("A landscape is swiped")
  Drag(At(1500, 250), At(900, 250), Layers)
  Frames(150)
  Layers()
end

local function Armies()
  Client.Replace(Client.BigWorldManager, "UIDragLegionToTerrian", function(self, army)
    Say("  Army %d leaves the list for the map", army)
  end)
  Part("Armies/Content/Archers", "ULegionDrag"):SetLegionUid(42)
  Say("An army is dragged inside its list, which scrolls from %s", Scrolled("Armies"))
  Drag(At(300, 700), At(300, 800))
  Say("  to %s", Scrolled("Armies"))
  Say("It is dragged off the list")
  Drag(At(300, 800), At(300, 1050))
  Client.Replace(Client.BigWorldManager, "UIDragLegionToTerrian", nil)
end

local function Item()
  Say("An item lies on a list inside pages: %s and %s", Scrolled("Pages/List"), Scrolled("Pages"))
  Drag(At(800, 700), At(800, 780))
  Say("  Dragged up it moves the list: %s and %s", Scrolled("Pages/List"), Scrolled("Pages"))
  Drag(At(800, 700), At(700, 700))
  Say("  Dragged aside it turns pages: %s and %s", Scrolled("Pages/List"), Scrolled("Pages"))
end

local function Model()
  local way, zoom, castle = 0, 0, Find("Model/castle"):transform()
  Part("Model", "UOnlyDragPanel"):RegiestEvent(
    function() Say("  Clicked") end,
    function(step)
      way = way + step.x
      castle:setLocalEulerAngles(Vec3(0, 0, -way / 5))
    end,
    function() Say("  Turned by %.0f, zoomed by %.1f", way, zoom) end,
    function(step)
      zoom = zoom + step
      castle:setLocalScale(Vec3(1, 1, 1) * math.max(0.5, 1 + zoom / 10))
    end)
  Say("A castle is clicked, turned and pinched")
  Game.Tap(At(1300, 450))
  Drag(At(1200, 450), At(1400, 450))
  way = 0
  local one, two = Input.press(At(1250, 450)), Input.press(At(1350, 450))
  Frames(2)
  for step = 1, 10 do
    Input.move(one, At(1250 - 10 * step, 450))
    Frames(1)
  end
  Input.lift(one)
  Input.lift(two)
  Frames(2)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local there = false
  Client.GameSceneManager.Instance:LoadAdditionScene("scenes/drags", true, function() there = true end)
  while not there do Frames(1) end
  Frames(2)
  for _, part in ipairs { Slider, Landscape, Armies, Item, Model } do
    part()
    Game.Seconds(1)
  end
  Client.SDKManager.Instance:QuitGame()
end)
