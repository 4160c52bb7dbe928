-- The cloth of a banner swings on spring bones while somebody carries it, and never through the pole:
--   ./run --step 0.02 --script content/samples/springs.lua
-- It says among others, in this order:
--   carried to the left
--   hangs 0.58
--   carried to the right
--   hangs 0.43
--   Its spring bones are off
--   hangs 0.50 beside the pole, 2.40 high
local Vec3 = Client.engine.Vec3
local Say = Game.Say

local banner = Client.ResActor()
local hem   -- the lowest bone of the cloth

-- Carries the banner for some frames, so far in each, and tells where the hem hangs meanwhile.
local function Carry(frames, speed)
  for frame = 1, frames do
    banner.Root:setPosition(banner.Root:position() + Vec3(speed, 0, 0))
    coroutine.yield()
    if frame % 20 == 0 then
      local way = hem:position() - banner.Root:position()
      Say("  The hem hangs %.2f beside the pole, %.2f high", way.x, way.y)
    end
  end
end

Client.TaskManager.CreateTask(function()
  while not World.ready do coroutine.yield() end
  coroutine.yield(Client.TaskManager.WaitOneSecond)   -- until the rest of the sample is silent
  coroutine.yield(Client.TaskManager.WaitOneSecond)
  banner:Start()
  banner:LoadRes("models/prefabs/banner")
  while not banner.isValid do coroutine.yield() end
  hem = banner.Root:find("arm/cloth/middle/hem")
  Say("A banner is carried to the left")
  Carry(60, -0.04)
  Say("It is carried to the right")
  Carry(60, 0.04)
  Say("It stands still")
  Carry(60, 0)
  banner.Root:object():component("DynamicBoneJob"):setEnabled(false)
  Say("Its spring bones are off")
  Carry(20, 0)
  banner:Destroy()
  Client.SDKManager.Instance:QuitGame()
end)
