-- A first panel: open it, fill it from a table, keep a preference, close it:
--   ./run --step 0.1 --seconds 12 --script content/samples/panel.lua
-- It says among others, in this order:
--   The panel says Market
--   Wood costs 5
--   Visit
--   The panel is closed
local json = require("rapidjson")
local resources = Client.ResManager.Instance

local function Open(shop)
  UIManager.Open("Shop", function(parts)   -- the panel's components, by the numbers in its file
    local title, close = parts[1], parts[2]
    title.text = shop.title
    print("The panel says " .. title.text)
    for _, good in ipairs(shop.goods) do print(good.name .. " costs " .. good.price) end

    local visits = Client.UPlayerPrefs.GetInt("shopVisits", 0) + 1
    Client.UPlayerPrefs.SetInt("shopVisits", visits)
    print("Visit " .. visits)

    close:AddListener(function()
      UIManager.Close("Shop", function() print("The panel is closed") end)
    end)
    Game.After(0.5, function()   -- the player's finger
      local at = close:transform():position()
      local finger = Client.engine.Input.press(Client.engine.Vec2(at.x, at.y))
      Game.After(0.1, function() Client.engine.Input.lift(finger) end)
    end)
  end)
end

local reference
reference = resources:AsyncLoadAsset("Define/Shop", function(asset)
  Open(json.decode(asset:bytes()))
  Game.After(0, function() reference:Release() end)
end)
