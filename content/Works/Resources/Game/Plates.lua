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
    plate.text = model.Root:object():component("TextView")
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
