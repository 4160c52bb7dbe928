-- A first panel: load it, fill it from a table, keep a preference, close it:
--   ./run --step 0.1 --seconds 12 --script content/samples/panel.lua
-- It says among others, in this order:
--   The panel says Market
--   Wood costs 5
--   Visit
--   The panel is closed
local json = require("rapidjson")
local resources = Client.ResManager.Instance

local function Open(shop)
  local panel = Client.ResActor()   -- loads a resource and shows a copy of it
  panel:Start()
  panel:LoadRes("UIV2/UIPanel/Shop")
  Game.After(0.5, function()
    local root = panel.Root
    root:find("title"):object():component("TextView").text = shop.title
    print("The panel says " .. root:find("title"):object():component("TextView").text)
    for _, good in ipairs(shop.goods) do print(good.name .. " costs " .. good.price) end

    local visits = Client.UPlayerPrefs.GetInt("shopVisits", 0) + 1
    Client.UPlayerPrefs.SetInt("shopVisits", visits)
    print("Visit " .. visits)

    local close = root:find("close"):object():component("UButton")
    close:AddListener(function()
      panel:Destroy()
      print("The panel is closed")
    end)
    local at = close:transform():position()   -- the player's finger
    local finger = Client.engine.Input.press(Client.engine.Vec2(at.x, at.y))
    Game.After(0.1, function() Client.engine.Input.lift(finger) end)
  end)
end

local reference
reference = resources:AsyncLoadAsset("Define/Shop", function(asset)
  Open(json.decode(asset:bytes()))
  Game.After(0, function() reference:Release() end)
end)
