-- The rules begin here. The client runs this chunk first and calls the functions of the table that it
-- returns. All of them may be left out.
require("Define/GlobalConfig")
require("Define/QualityConfig")
require("Define/Soldiers")
require("Define/CityConfig")
require("Define/Castles")
require("Define/Lands")
require("Define/Armies")
require("Define/Shooter")
require("Define/ShooterSkills")
require("Define/ShooterLevels")
require("Game/Game")
require("Game/Screens")
require("Game/ContentCheck")
require("Game/Parade")
require("Game/World")
require("Game/Sky")
require("Game/Plates")
require("Game/Castles")
require("Game/Lands")
require("Game/City")
require("Game/Market")
require("Game/Ways")
require("Game/Armies")
require("Game/Sieges")
require("Game/ShooterBars")
require("Game/Shooter")
require("Game/ShooterScreen")
require("Game/ShooterScript")
require("Game/ShooterGifts")
require("Game/Maze")
require("Game/Chat")
require("Game/NetSystem")
require("Game/Dialogs")

local entry = {}

-- Called when all functions of the rules are bound: the game may begin.
function entry.Start()
  UIManager.Start()
  print("Rules started")
end

-- Called when the rules end. `hotUpdate` is true when new content is about to replace them.
function entry.End(hotUpdate)
  UIManager.CloseAll()
  if World.ready or World.way then World.Close() end   -- the player may also be in a level of the shooting game
  print("Rules ended")
end

-- Called in every frame, with the seconds since the last one, whatever the game's speed.
function entry.Update(seconds)
  Game.Update(seconds)
end

-- Answers the text that a screen shows for a key.
function entry.GetLanguage(key)
  return Game.texts[key] or key
end

-- Hears a message of the game server.
function entry.HandleMsg(number, body)
  NetSystem.HandleMsg(number, body)
end

-- Hears what happened. The numbers of events stand in Client.LuaEventKey.
function entry.HandleEvent(id, texts)
  Game.HandleEvent(id, texts)
end

function entry.HandleSpecialEvent(id, values)
  local answer = Chat.events[id] or World.events[id]
  if answer then
    answer(table.unpack(values, 1, values.n))
  else
    Game.HandleEvent(id, values)
  end
end

local missing = {}

-- Answers a setting, for which the client asks by the dotted name of a function. One that is missing reads as 0, false
-- or nothing, and is told once.
function entry.GetLuaValue(name, arguments)
  local found = _G
  for word in name:gmatch("[^.]+") do
    found = found[word]
    if found == nil then
      if not missing[name] then print("The rules have no function " .. name) end
      missing[name] = true
      return nil
    end
  end
  return found(table.unpack(arguments, 1, arguments.n))
end

return entry
