-- Questions that the client asks the player. Without screens, the answer is always yes.
function _ShowOptionDialog(confirm, cancel, title, content, confirmText, cancelText)
  confirm()
end

function showConfirmDialog(click, key, ...)
  click()
end

function CloseOptionDialog() end
