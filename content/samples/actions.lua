-- A smithy performs what its artist has authored in models/skills/smithy.asset, and the rules hear of it:
--   ./run --step 0.05 --script content/samples/actions.lua
-- It says among others, in this order:
--   The smithy rests
--   It is to work
--   The smithy strikes
--   On the anvil: forge_sparks
--   The smithy strikes again
--   The work is done
--   Somebody speaks
--   The sign is turned by 90 degrees
--   Nobody speaks any more
--   It has greeted
--   The smithy rests
local Vec3, Keys, Say, Frames, Seconds = Client.engine.Vec3, Client.LuaEventKey, Game.Say, Game.Frames, Game.Seconds

-- What the smithy's timelines tell
World.events[Keys.SkillTriggerEvent] = function(_, text) Say("  The smithy %s", text) end
World.events[Keys.OnPlayAudioLayer] = function(_, speaks)
  Say(speaks and "  Somebody speaks" or "  Nobody speaks any more")
end

local function Perform(home)
  local smithy = Game.Show("models/prefabs/smithy", home).Root
  local actions = smithy:object():component("MotionActorSkillActonMgr")
  local function Play(index, text)   -- plays a timeline of the smithy, which rests again afterwards
    local done = false
    actions:PlaySkillIndex(index, function()
      Say(text)
      done = true
    end, true)
    return function() while not done do Frames(1) end end
  end

  Say("It is to work")
  local wait = Play(1, "The work is done")
  Seconds(2)
  local anvil = smithy:find("anvil")
  Say("  On the anvil: %s", anvil:childCount() > 0 and anvil:child(0):object():name():match("[%w_]+") or "nothing")
  wait()

  wait = Play(2, "It has greeted")
  Seconds(2)
  Say("  The sign is turned by %.0f degrees", smithy:find("sign"):eulerAngles().y)
  wait()
  Seconds(3)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local home = GetPlayerPos()
  Client.BigWorldManager.Instance:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y + 1), 22)
  Perform(Vec3(home.x, 0, home.y))
  Client.SDKManager.Instance:QuitGame()
end)
