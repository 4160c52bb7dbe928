-- The market of the town. Its goods arm and feed more men for the next troops that leave the city. The player pays with coins,
-- and finds some in each place that he takes.
Market = Market or { coins = 50, recruits = 0 }

local function TellPurse()
  local shop = UIManager.Root("Shop")
  if not shop then return end
  local recruits = Market.recruits > 0 and string.format(", and %d men for your next troops", Market.recruits) or ""
  shop.UiManifestDic[3].component.text = string.format("%d coins%s", Market.coins, recruits)
end

local function Buy(good)
  if Market.coins < good.price then
    return Game.Say("%s costs %d coins, and you have only %d", good.name, good.price, Market.coins)
  end
  Market.coins, Market.recruits = Market.coins - good.price, Market.recruits + good.men
  TellPurse()
  Game.Say("You have bought %s: %s", good.name:lower(), good.use)
end

-- Fills the market's panel: a tap on a row buys what it offers.
local function Fill(shop, parts)
  parts[1].text = shop.title
  parts[2]:AddListener(function() UIManager.Close("Shop") end)
  TellPurse()
  for i, good in ipairs(shop.goods) do
    local row = 10 * i   -- number of the row's first part
    parts[row]:object():setActive(true)
    parts[row]:AddListener(function() Buy(good) end)
    parts[row + 1].text, parts[row + 2].text, parts[row + 3].text = good.name, good.use, good.price .. " coins"
  end
end

function Market.Open()
  local goods
  goods = Client.ResManager.Instance:AsyncLoadAsset("Define/Shop", function(asset)
    Game.After(0, function() goods:Release() end)
    if not asset or not UIManager.Root("Main") then return end   -- the player may have left the world meanwhile
    local shop = require("rapidjson").decode(asset:bytes())
    UIManager.Open("Shop", function(parts) Fill(shop, parts) end)
  end)
end

function Market.Earn(coins)
  Market.coins = Market.coins + coins
  TellPurse()
end

-- Answers how many men join the troops that leave now.
function Market.Recruit()
  local recruits = Market.recruits
  Market.recruits = 0
  TellPurse()
  return recruits
end
