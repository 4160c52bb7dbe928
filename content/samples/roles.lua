-- A row of soldiers idles, attacks and dies, and a catapult shoots while it drives:
--   ./run --step 0.05 --script content/samples/roles.lua
-- It says among others, in this order:
--   Transparent: Shadow, Shadow, Shadow, Shadow, Shadow
--   SimpleShadow, SimpleShadow
--   They attack, for 1.0 seconds
--   soldier, soldier
--   Soldier 5 is gone
--   Its arm shoots: true, once more: false
--   It has faded away
local Vec3, AnimType = Client.engine.Vec3, Client.AnimType
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds

-- A role takes a model.
local function Spawn(id, place)
  local model = Client.ResActor()
  model:LoadRes("models/prefabs/role_" .. id)
  while not model.isValid do Frames(1) end
  model.Root:setPosition(place)
  local role = model.Root:object():component("BakeRoleController")
  role:Init(id, 0)
  role:InitRoleAnim(Client.TransAgent())
  return role, model
end

-- What the camera draws half transparent: shadows, and models that fade.
local function Tell()
  Frames(2)
  local camera, pass
  for _, line in ipairs(Client.engine.Rendering.record()) do
    camera = line:match("^%S.*") or camera
    pass = line:match("^  (%a+)") or pass
    local names = line:match("^    draw Surface: (.*)")
    if camera == "Main Camera" and pass == "transparent" and names then Say("  Transparent: %s", names) end
  end
end

local function Soldiers(home)
  local quality, row = Client.GameQuality.Instance, {}
  for i = 1, 5 do
    local role, model = Spawn(1, home + Vec3(i - 3, 0, 0))
    row[i] = { role = role, model = model }
    role:Idle(true, true)
  end
  Say("Five soldiers idle")
  quality:SetAnimBakeShadowAvailable(true)
  Tell()
  quality:LockPointShadow()
  Tell()
  quality:CancelLockPointShadow()
  Seconds(1)

  for _, one in ipairs(row) do one.role:Attack() end
  Say("They attack, for %.1f seconds", row[1].role:GetPlayTime(AnimType.Attack))
  Seconds(1)

  local left = #row
  for i, one in ipairs(row) do
    one.role:Death(function()
      Say("  Soldier %d is gone", i)
      one.model:Destroy()
      left = left - 1
    end)
  end
  Say("They die")
  Seconds(1)
  Frames(2)
  Tell()
  while left > 0 do Frames(1) end
end

local function Catapult(home)
  local role, model = Spawn(2, home)
  role:SetUpAndDownPart(true)
  role:Run()
  role:SetChildForward(45)
  Say("A catapult drives. Its arm shoots: %s, once more: %s", role:ChildToAttack(AnimType.Attack),
    role:ChildToAttack(AnimType.Attack))
  Seconds(1)
  role:ToSetToTransparent(1, 0, 0.5, function()
    Say("It has faded away")
    model:Destroy()
  end, nil)
  Seconds(1)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent
  local home = GetPlayerPos()
  Soldiers(Vec3(home.x, 0, home.y))
  Catapult(Vec3(home.x, 0, home.y))
  Client.SDKManager.Instance:QuitGame()
end)
