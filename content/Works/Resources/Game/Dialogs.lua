-- Questions that the client asks the player. Without screens, the answer is always yes, after a second.
function _ShowOptionDialog(confirm, cancel, title, content, confirmText, cancelText)
  print(Game.texts[content] or content)
  Game.After(1, confirm)
end

function showConfirmDialog(click, key, ...)
  print(Game.texts[key] or key)
  Game.After(1, click)
end

function CloseOptionDialog() end

-- A few words that go by themselves, such as why something can't be done.
function showHintTip(key) print(Game.texts[key] or key) end
