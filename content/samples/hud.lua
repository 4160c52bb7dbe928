-- The panel of the world map comes in, gives its script its components, and leaves:
--   ./run --step 0.05 --seconds 40 --script content/samples/hud.lua
-- It says among others, in this order:
--   The panel gives 1 TextView: Welcome, commander
--   The panel gives 2 TextView: All is quiet
--   The panel gives 3 UButton
--   The panel comes in
--   Its button has come by 120
--   The panel is there
--   The panel leaves
--   The panel is gone
local Say, Frames = Game.Say, Game.Frames

local function Panel()
  local root = UIManager.Root("Main")
  for number, part in ipairs(root.UiManifestDic) do
    local text = part.fullType == "TextView" and ": " .. part.component.text or ""
    Say("The panel gives %d %s%s", number, part.fullType, text)
  end

  local there, button = false, root.UiManifestDic[3].component:transform()
  Say("The panel comes in")
  root:PlayEnterGroupSequence(false, function() there = true end)
  local outside = button:localPosition().x
  while not there do Frames(1) end
  Say("Its button has come by %.0f", outside - button:localPosition().x)
  Say("The panel is there")

  Say("The panel leaves")
  UIManager.Close("Main", function() there = false end)
  while there do Frames(1) end
  Say("The panel is gone")
end

Client.TaskManager.CreateTask(function()
  while not World.ready or not UIManager.Root("Main") do Frames(1) end
  Game.Seconds(1)
  Panel()
end)
