-- Each new level of the run, and each chest, lets the player pick a gift. A level also brings power for skills.
local game = Client.Vorn.ShootingGame

-- The place of a gift among those that the player has, and how often he has taken it: its last two digits.
local function Find(gift)
  for place, own in ipairs(Shooter.run.gifts) do
    if own // 100 == gift // 100 then return place, own % 100 end
  end
end

-- What the player reads of a gift: its name, with the number that it will have if he takes it once more, and what it
-- does.
local function Describe(gift)
  local name, text = table.unpack(Shooter.giftTexts[gift])
  local _, times = Find(gift)
  return times and name .. " " .. times + 1 or name, text
end

-- Pauses the level until the player has chosen a gift, but not for ever: after 20 seconds he gets the first one.
local function LetPlayerChoose(level, offer)
  local GoOn = Shooter.Halt(level)
  local function Choose(number)
    if Client.IsNull(level) or Shooter.offer ~= offer then return end   -- the player has chosen already, or left
    UIManager.Close("Gifts")
    GoOn()
    Shooter.Take(number)
  end
  UIManager.Open("Gifts", function(parts)
    local isSeen = false   -- a finger that taps on in the heat of the battle chooses nothing
    Game.After(0.5, function() isSeen = true end)
    for i, gift in ipairs(offer) do
      parts[3 + i].text, parts[6 + i].text = Describe(gift)
      parts[i]:AddListener(function() if isSeen then Choose(i) end end)
    end
  end)
  Game.After(20, function() Choose(1) end)
end

function Shooter.Update()
  if Client.IsNull(Shooter.title) then return end
  Shooter.ShowButtons()
  local run = not Shooter.offer and game.ShootRoguelikeManager.InstanceIfAlive()
  local level = game.ShootGameManager.Instance
  -- No gift comes while a boss is introduced, or the player is asked something else.
  if not run or #run.shootMazeEventList == 0 or level.IsPauseBattle or level.IsPause then return end
  if table.remove(run.shootMazeEventList, 1) == 1 then
    run:LevelUp()
    level:ChangePowerPoint(math.floor(20 * level:GetPlayer().property.PowerMultiple))
  end
  local offers = Shooter.run.offers or 0   -- the player has seen so many
  Shooter.run.offers = offers + 1
  Shooter.offer = { table.unpack(Shooter.offers[offers % #Shooter.offers + 1]) }
  if level:GetAutoBattleType() ~= 0 then return Shooter.Take(1) end
  LetPlayerChoose(level, Shooter.offer)
end

-- Gives the player a gift of the offer. One that he has already gets stronger.
function Shooter.Take(number)
  local gift, gifts = Shooter.offer[number], Shooter.run.gifts
  Shooter.offer = nil
  game.ShootRoguelikeManager.Instance:AddBuff(gift)
  local place = Find(gift)
  if place then gifts[place] = gifts[place] + 1 else table.insert(gifts, gift) end
end
