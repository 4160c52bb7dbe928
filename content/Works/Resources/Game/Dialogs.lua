-- Questions that the client asks the player. They stand among the news, and the answer is yes, after a second.
function _ShowOptionDialog(confirm, cancel, title, content, confirmText, cancelText)
  Game.Say("%s", Game.texts[content] or content)
  Game.After(1, confirm)
end

-- Tells the player something. The further texts stand where the sentence has {0}, {1}, such as why a download has
-- failed.
function showConfirmDialog(click, key, ...)
  local texts = { ... }
  Game.Say("%s", (string.gsub(Game.texts[key] or key, "{(%d)}", function(place) return texts[place + 1] end)))
  Game.After(1, click)
end

function CloseOptionDialog() end

-- Shows a few words that go by themselves, such as why something can't be done.
function showHintTip(key) Game.Say("%s", Game.texts[key] or key) end
