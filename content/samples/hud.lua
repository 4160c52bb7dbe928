-- The panel of the world map gives its script its components, comes in and leaves. Another one shows the map
-- blurred. A plate follows a mark of the map, and a pointer shows where a place out of view is:
--   ./run --step 0.05 --script content/samples/hud.lua
-- It says among others, in this order:
--   The panel gives 1 TextView: Welcome, commander
--   The panel gives 3 UButton
--   The panel comes in
--   Its button has come by 120
--   The panel is there
--   The panel leaves
--   The panel is gone
--   Behind the shop lies a blurred picture of 1920 x 1080
--   The picture has gone back
--   From 20 units high
--   From 60 units high
--   The place lies to the right
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Say, Frames = Game.Say, Game.Frames
local world, home = Client.BigWorldManager.Instance, GetPlayerPos()

local function ShowPanel()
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

local function ShowBlur()
  local grabbed = false
  local veil   -- whether the picture behind the shop has been taken
  UIManager.Open("Shop", function(parts)
    parts[1].text, parts[3].text = "Market", "Nothing is sold today"
    veil = UIManager.Root("Shop"):object():addComponent("CanvasGroup")
    veil.alpha = 0
  end)
  while not UIManager.Root("Shop") do Frames(1) end
  Frames(2)   -- the panel needs a frame to start
  local root = UIManager.Root("Shop")
  root:CaptureScreenBlur(function() grabbed = true end)
  while not grabbed do Frames(1) end
  root:object():SetUIActive(true)   -- the panel was hidden while its picture was taken
  veil.alpha = 1
  Game.Seconds(1)
  local picture = root:transform():find("blur"):object():component("RawImage").texture
  Say("Behind the shop lies a blurred picture of %d x %d", picture.width, picture.height)
  UIManager.Close("Shop")
  while not Client.IsNull(picture) do Frames(1) end
  Say("The picture has gone back")
end

-- The plate of a mark, seen from two heights.
local function ShowPlate(root)
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 15)
  local plate, uid = root:find("plate"), 1
  world:SpawnMark(uid, 1, home + Vec2(2, -1), 0, false)
  Frames(20)   -- the mark's sign has to be loaded
  plate:object():component("UText").text = "My mark"
  local group = world:GetHUDFollow()
  group:SetUidAndType(uid, Client.UpdateHUDScreenPosGroup.HudType.mark)
  group:AddTrackPos(Client.UpdateHUDScreenPosGroup.PosType.anchPos, { plate }, Vec3(0, 0, 0))
  world:RegisterHUDFollow(group)
  group:SetHUDVisible(true)
  for _, height in ipairs { 20, 60 } do
    local there = false
    world:MoveCameraToHeight(height, function() there = true end, nil)
    while not there do Frames(1) end
    local at = plate:localPosition()
    Say("From %d units high the mark's plate shows at %.0f, %.0f, %.2f times as large", height, at.x, at.y,
        plate:localScale().x)
  end
  group:Clear()
  world:UnRegisterHUDFollow(group.Index)
  world:DelMark(uid)
  plate:object():setActive(false)
end

local function ShowDirection(root)
  local direction = root:find("direction"):object():component("DirectionalIndicator")
  direction:TrackTargetPosition(home + Vec2(500, 0))
  direction:StartTrack()
  local pointer = root:find("direction/pointer")
  Game.Seconds(1)
  Say("The place lies to the %s, %s km beyond the edge of the screen",
      pointer:localPosition().x > 960 and "right" or "left",
      pointer:find("distance"):object():component("UText").text)
  direction:Stop()
end

Client.TaskManager.CreateTask(function()
  while not UIManager.Root("Main") do Frames(1) end
  -- A tower, for a look at the map.
  Castles.Build(2, 102, Vec3(home.x - 0.5, 0, home.y + 0.5), false, "models/prefabs/watchtower")
  Frames(20)   -- time for the plate to come in
  ShowPanel()
  ShowBlur()
  local hud = Game.Show("UIV2/UIPanel/Hud", Vec3(0, 0, 0))
  ShowPlate(hud.Root)
  ShowDirection(hud.Root)
  hud:Destroy()
  Client.SDKManager.Instance:QuitGame()
end)
