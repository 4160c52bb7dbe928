-- Bars over the characters of a level, which tell how much life each has left.
ShooterBars = ShooterBars or { known = {} }   -- by character

local Vec3 = Client.engine.Vec3

local function Place(bar, id, height)
  local panel, settings = UIManager.Root("Shooter"):object():transform(), Client.GameSettings
  local shape, follower = bar.Root, bar.Root:object():component("UpdateItemPos")
  shape:setParent(panel:find("bars"), false)   -- behind all buttons, and hidden with them
  follower:SetScaleFactory(panel:rect().width / settings.GetScreenWidth(), panel:rect().height / settings.GetScreenHeight())
  local character, offset = 8, Client.engine.Vec2(0, 0)
  follower:InitTrackPos(panel, nil, character, shape, id, Vec3(0, height > 0 and height or 2, 0), offset)
  follower:SetHUDVisible(true)
end

function ShooterBars.Show(id, life, limit, height)
  if life <= 0 then return ShooterBars.Hide(id) end   -- the blow that fells somebody is told last
  local bar = ShooterBars.known[id]
  if bar then bar.share = life / limit end
  if bar or not UIManager.Root("Shooter") then return bar and bar.update() end
  local model = Client.ResActor()
  bar = { model = model, share = life / limit }
  function bar.update()
    local shape = model.Root   -- none while it loads. To ask may bring the news that he has fallen, and then it has gone
    if shape then shape:find("life"):setLocalScale(Vec3(bar.share, 1, 1)) end
  end
  ShooterBars.known[id] = bar
  model:Start()
  model:LoadRes("UIV2/UIPanel/ShooterBar")
  Client.TaskManager.CreateTask(function()
    while not model.isValid do Game.Frames(1) end
    if ShooterBars.known[id] ~= bar then return model:Destroy() end   -- he has fallen meanwhile
    Place(model, id, height)
    bar.update()
  end)
end

function ShooterBars.Hide(id)
  local bar = ShooterBars.known[id]
  ShooterBars.known[id] = nil
  if bar and bar.model.isValid then bar.model:Destroy() end   -- one that still loads sees for itself
end

function ShooterBars.HideAll()
  for id in pairs(ShooterBars.known) do ShooterBars.Hide(id) end
end
