-- Four moments of the tour for the README, so many seconds after the tour has said something.
local moments = {
  ["New houses are built"] = { 9.4, "city" },
  ["A scout rides out"] = { 0.3, "world" },
  ["Your armies attack"] = { 13, "battle" },
  ["The heroes fight"] = { 23, "level" },
}

local say = Game.Say
function Game.Say(...)
  say(...)
  for words, moment in pairs(moments) do
    if string.format(...):find(words) then
      Game.After(moment[1], function()
        Client.engine.Painting.save(os.getenv("PICTURES") .. "/" .. moment[2] .. ".png")
      end)
    end
  end
end
dofile("content/samples/start.lua")
