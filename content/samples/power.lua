-- How the client spares a weak phone. Six minutes pass in a moment:
--   ./run --step 0.1 --seconds 360 --script content/samples/power.lua
-- It says among others, in this order:
--   The device can't keep up
--   290 s
--   Power saving: 10 frames a second
--   Full power: 30 frames a second
--   Power saving: 20 frames a second
--   Full power: 30 frames a second
--   The rules' memory
local Vec2, Input, Loop = Client.engine.Vec2, Client.engine.Input, Client.engine.Loop
local battery = Client.GameBattery.Instance

local function OnEvent(event, text, rate)
  Client.EventManager.Instance:AddListener(Client.EEventType[event], function()
    Game.Say("  %s: %.0f frames a second", text, rate())
  end)
end
local function Wanted() return Client.GameSettings.CurFrameCount end
local function Measured() return Client.GameFPS.Instance.FPS end
OnEvent("LowBatteryEvent", "Power saving", Wanted)
OnEvent("NormalBateryEvent", "Full power", Wanted)
OnEvent("GameOverLoadEvent", "The device can't keep up", Measured)

local function At(second, text, action)
  Client.TimerSystem.Instance:DelaySeconds(second, function()
    Game.Say("%d s: %s", second, text)
    action()
  end)
end

At(1, "watching the frame rate; each frame takes a tenth of a second", function()
  Client.GameFPS.Instance:EnterAnalysis()
end)
At(290, "nobody has touched the screen for nearly five minutes", function() end)
At(310, "the player is back", function()
  Input.lift(Input.press(Vec2(100, 100)))
end)
At(320, "the player asks for power saving", function() battery:EnterUserSetLowBatteryMode() end)
At(330, "the player has enough of it", function() battery:ExitLowBatteryMode() end)
At(340, "the system runs short of memory", function()
  local rules = Client.LuaManager.Instance
  for i = 1, 100 do local waste = string.rep("x", 100000) end
  local before = rules:GetLuaUsedMemorySize()
  Loop.lowMemory()
  Game.Say("  The rules' memory: %d KB, before %d KB", rules:GetLuaUsedMemorySize(), before)
end)

Client.TaskManager.CreateTask(function()   -- meanwhile the player looks at his city
  World.Await()
  local home = Client.engine.Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)
  City.Settle(home)
  Client.BigWorldManager.Instance:MoveCameraToPosImmediate(home, 12)
end)
