-- Texts that hang over armies and castles. Whoever shows some keeps them in a table of his own, by uid.
Plates = Plates or {}

local function Map() return Client.BigWorldManager.Instance end

-- Shows a plate. hang(plate) is called in a task as soon as it is there, unless it was hidden meanwhile, and says over
-- what it hangs.
function Plates.Show(all, uid, panel, kind, hang)
  local screen = Client.engine.SceneObject.find("UICanvas(Clone)/UIRoot")
  if all[uid] or not screen then return end
  local model = Client.ResActor()
  local plate = { model = model }
  all[uid] = plate
  model:Start()
  model:LoadRes("UIV2/UIPanel/" .. panel)
  Client.TaskManager.CreateTask(function()
    while not model.isValid do Game.Frames(1) end
    if all[uid] ~= plate then return model:Destroy() end
    model.Root:setParent(screen:transform(), false)
    model.Root:setAsFirstSibling()   -- plates lie behind all panels
    plate.text = model.Root:child(0):object():component("TextView")
    plate.group = Map():GetHUDFollow()
    plate.group:SetUidAndType(uid, kind)
    Map():RegisterHUDFollow(plate.group)
    hang(plate)
  end)
end

function Plates.Hide(all, uid)
  local plate = all[uid]
  all[uid] = nil
  if not plate or not plate.group then return end   -- a plate that still loads goes by itself
  plate.group:Clear()
  Map():UnRegisterHUDFollow(plate.group.Index)
  plate.model:Destroy()
end

-- Whose plate a finger touches, of those in a table; none when it touches nothing. So many pixels above a plate belong to it,
-- too, and unless something else lies there some around it, since a fingertip is wider than a line of text.
function Plates.Under(all, finger, above, isExact)
  local tip, touched, nearest = isExact and 0 or Game.Spot(0, 0.025).y, nil, math.huge
  for uid, plate in pairs(all) do
    local root = plate.group and plate.model.Root
    if root and root:object():activeInHierarchy() then
      local at, area = root:toLocal(Client.engine.Vec3(finger.x, finger.y, 0)), root:rect()
      local x, y, height = at.x - area.x - area.width / 2, at.y - area.y, area.height + above
      local away = math.abs(x) + math.abs(y - height / 2)
      if math.abs(x) < area.width / 2 + tip and y > -tip and y < height + tip and away < nearest then
        touched, nearest = uid, away
      end
    end
  end
  return touched
end
