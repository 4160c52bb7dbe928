-- A soldier's shadow changes with the quality, and a catapult shoots while it drives:
--   ./run --step 0.05 --script content/samples/roles.lua
-- It says among others, in this order:
--   Transparent: Shadow
--   SimpleShadow
--   Its arm shoots: true, once more: false
--   catapult
--   It has faded away
local Vec3, AnimType = Client.engine.Vec3, Client.AnimType
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds

-- A role takes a model.
local function Spawn(id, place)
  local model = Game.Show("models/prefabs/role_" .. id, place)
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

local function Soldier(place)
  local quality = Client.GameQuality.Instance
  local role = Spawn(1, place)
  role:Idle(true, true)
  Say("A soldier has a shadow of his shape")
  quality:SetAnimBakeShadowAvailable(true)
  Tell()
  Seconds(2)
  Say("Now it is a blob")
  quality:LockPointShadow()
  Tell()
  Seconds(2)
  quality:CancelLockPointShadow()
end

-- A catapult passes the soldier.
local function Catapult(place)
  local role, model = Spawn(2, place)
  role:SetUpAndDownPart(true)
  role:Run()
  role:SetChildForward(45)
  Say("A catapult drives. Its arm shoots: %s, once more: %s", role:ChildToAttack(AnimType.Attack),
    role:ChildToAttack(AnimType.Attack))
  for _ = 1, 60 do
    model.Root:setPosition(model.Root:position() + Vec3(0, 0, -0.02))
    Frames(1)
  end
  role:ToSetToTransparent(1, 0, 0.5, function()
    Say("It has faded away")
    model:Destroy()
  end, nil)
  Tell()
  Seconds(1)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local home = GetPlayerPos()
  Soldier(Vec3(home.x - 0.8, 0, home.y))
  Catapult(Vec3(home.x + 0.8, 0, home.y + 0.8))
  Client.SDKManager.Instance:QuitGame()
end)
