-- What the client asks the player, or tells him. The panel "Dialog" stands on top of all others, since the player may still
-- be at the login, or wait for new content.

-- Shows a text, and a button for each answer { text, action }. Without answers all else stays in reach.
local function Show(text, ...)
  local answers = { ... }
  UIManager.Close("Dialog")   -- a new question takes the place of the last one
  UIManager.Open("Dialog", function(parts)
    parts[1].text = text
    parts[2]:object():setActive(#answers > 0)   -- keeps fingers from what is behind
    for i, answer in ipairs(answers) do
      local button, label = parts[10 * i], parts[10 * i + 1]   -- by their numbers in the panel's file
      button:object():setActive(true)
      button:AddListener(answer[2])
      label.text = answer[1]
    end
  end)
  return UIManager.open.Dialog
end

function CloseOptionDialog() UIManager.Close("Dialog") end

-- A yes leaves the question open: it leads out of the game, and the player may come back without having done anything.
function _ShowOptionDialog(confirm, cancel, title, content, confirmText, cancelText)
  local texts = Game.texts
  local question = texts[content] or content
  Game.Say("%s", question)
  Show(question, { texts[confirmText] or confirmText, confirm }, { texts[cancelText] or cancelText, function()
    CloseOptionDialog()
    if cancel then cancel() end
  end })
end

-- Tells the player something that goes on by itself. The further texts stand where the sentence has {0}, {1}, such as why a
-- download has failed. In the world it is among the news, where it covers nothing.
function showConfirmDialog(click, key, ...)
  local values = { ... }
  local text = string.gsub(Game.texts[key] or key, "{(%d)}", function(place) return values[place + 1] end)
  Game.Say("%s", text)
  local notice = not (UIManager.Root("Main") or UIManager.open.Dialog) and Show(text)
  Game.After(notice and 3 or 1, function()   -- a notice stays until it was read
    if notice and notice == UIManager.open.Dialog then CloseOptionDialog() end
    click()
  end)
end

-- Shows a few words that go by themselves, such as why something can't be done.
function showHintTip(key) Game.Say("%s", Game.texts[key] or key) end
