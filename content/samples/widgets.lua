-- Fingers fling a list of 10,000 items and press what else a screen has:
--   ./run --step 0.02 --script content/samples/widgets.lua
-- It says among others, in this order:
--   The title is "Market"
--   A list has 10000 items, 4 in view: 1 to 4
--   The list glides
--   items in view at its end: 9997 to 10000
--   The grid shows 16 of 1000
--   The carousel chooses 2
--   Tab 3
--   The slider stands at 0.75
--   A flag of 96 x 64 has arrived
local Vec2, Input = Client.engine.Vec2, Client.engine.Input
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds

-- Finds an object of the scene "widgets" by its path.
local function Find(path) return Client.engine.SceneObject.find("Widgets/" .. path) end
local function Part(path, class) return Find(path):component(class) end
-- Where the screen shows a point of the scene, which is made for 1920 x 1080 and stands in the middle.
local function At(x, y)
  return Game.Spot(0.5, 0.5) + Vec2(x - 960, y - 540) * Client.engine.SceneObject.find("Widgets"):transform():localScale().x
end

local function Drag(from, to, frames)
  local finger = Input.press(from)
  Frames(2)
  for step = 1, frames do
    Input.move(finger, from + (to - from) * (step / frames))
    Frames(1)
  end
  Input.lift(finger)
  Frames(1)
end

-- What a list tells its cells, of which it has only as many as it needs.
local function Bind(told)
  told.cells, told.changes = 0, 0
  return function(place)
    told.cells = told.cells + 1
    local text = place:object():component("UText")
    return {
      ChangeCell = function(self, item)
        told.changes = told.changes + 1
        if text then text.text = "Item " .. item end
      end,
      SelectCell = function(self, item) told.chosen = item end,
    }
  end
end

-- The items that the view shows, each on a line of `height`.
local function InView(path, height)
  local list, first, last, count = Find(path):transform(), math.huge, 0, 0
  local top = list:position().y + 200
  local content = Find(path .. "/Content"):transform()
  for i = 0, content:childCount() - 1 do
    local cell = content:child(i)
    local below = top - cell:position().y - height / 2   -- the cell's upper edge
    if cell:object():active() and below > -height and below < 400 then
      local item = tonumber(cell:name()) + 1
      first, last, count = math.min(first, item), math.max(last, item), count + 1
    end
  end
  return count, first, last
end

local function Title()
  local title = Part("Title", "UText")
  Say("The title is %q, %.0f%% of its size", title.text, title:transform():localScale().x * 100)
  Game.texts.market = "Marktplatz der freien Handelsleute"
  title.LanguageKey = "market"
  title:OnLocalize()
  Frames(2)
  Say("  In German %q, %.0f%% of its size", title.text, title:transform():localScale().x * 100)
end

local function List()
  local list, told = Part("List", "ULoopScrollView"), {}
  list:InitWithData(10000, Bind(told), nil)
  Frames(2)
  Say("A list has 10000 items, %d in view: %d to %d", InView("List", 90))
  for _ = 1, 3 do Drag(At(300, 520), At(300, 880), 4) end
  Say("The list glides at %.0f a second", list.velocity.y)
  Seconds(5)
  Say("  %d items in view: %d to %d", InView("List", 90))
  list.verticalNormalizedPosition = 1
  Frames(2)
  Say("  %d items in view at its end: %d to %d", InView("List", 90))
  Say("  Its %d cells were told %d items", told.cells, told.changes)
end

local grid, carousel = {}, {}   -- what both lists tell their cells
local function Fill()
  Part("Grid", "ULoopScrollView"):InitWithData(1000, Bind(grid), nil)
  Part("Carousel", "ScaleScrollView"):InitWithData(5, Bind(carousel), Find("Carousel/Cell"))
end

local function Grid()
  Say("The grid shows %d of 1000, with %d cells", InView("Grid", 90), grid.cells)
end

local function Carousel()
  Drag(At(1550, 800), At(1250, 800), 20)
  Seconds(1)
  Say("The carousel chooses %d", carousel.chosen)
end

local function Tabs()
  Part("Tabs", "UToggleGroup").OnToggleChange = function(numbers) Say("Tab %d", numbers[1]) end
  Game.Tap(At(400, 300))
  Seconds(1)
end

local function Slider()
  local slider = Part("Slider", "USlider")
  Drag(At(700, 300), At(900, 300), 10)
  Say("The slider stands at %.2f", slider.value)
end

local function Flag()
  local flag, server = Part("Flag", "URawImage"), os.getenv("PICTURE_SERVER")
  if server == "" then
    Part("picture caption", "TextView").text = "Picture: none offline"
    return Say("Offline no flag comes")
  end
  flag:SetNetTexture(server .. "/flag.png", true)
  while not flag.texture do Frames(1) end
  Say("A flag of %d x %d has arrived", flag.texture.width, flag.texture.height)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local there = false
  Client.GameSceneManager.Instance:LoadAdditionScene("scenes/widgets", true, function() there = true end)
  while not there do Frames(1) end
  Frames(2)
  Fill()
  Title()
  List()
  Grid()
  Carousel()
  Tabs()
  Slider()
  Flag()
  Seconds(1)
  Client.SDKManager.Instance:QuitGame()
end)
