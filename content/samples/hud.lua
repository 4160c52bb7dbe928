-- A plate follows a mark of the world map, and a pointer shows where a place out of view is:
--   ./run --step 0.05 --seconds 30 --script content/samples/hud.lua
-- It says among others, in this order:
--   From 20 units high
--   From 60 units high
--   The place lies to the right
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Say, Frames = Game.Say, Game.Frames
local world, home = Client.BigWorldManager.Instance, GetPlayerPos()

-- The plate of a mark, seen from two heights.
local function ShowPlate(root)
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 15)
  local plate, uid = root:find("plate"), 1
  world:SetScaleFactory(root, 1, 1)
  world:SpawnMark(uid, 1, home + Vec2(2, -3), 0, false)
  Frames(20)   -- its sign has to be loaded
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
end

local function ShowDirection(root)
  local direction = root:find("direction"):object():component("DirectionalIndicator")
  direction:TrackTargetPosition(home + Vec2(500, 0))
  direction:StartTrack()
  local pointer = root:find("direction/pointer")
  Say("The place lies to the %s, %s km beyond the edge of the screen",
      pointer:localPosition().x > 960 and "right" or "left",
      pointer:find("distance"):object():component("UText").text)
  direction:Stop()
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  local hud = Game.Show("UIV2/UIPanel/Hud", Vec3(0, 0, 0))
  ShowPlate(hud.Root)
  ShowDirection(hud.Root)
  hud:Destroy()
end)
