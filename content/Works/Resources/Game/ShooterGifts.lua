-- Each new level of the run, and each chest, lets the player pick a gift. A level also brings power for skills.
local game = Client.Vorn.ShootingGame

-- Pauses the level until the player has chosen a gift, but not for ever: after 20 seconds he gets the first one.
local function LetPlayerChoose(level, offer)
  local function Choose(number)
    if Client.IsNull(level) or Shooter.offer ~= offer then return end   -- the player has chosen already, or left
    UIManager.Close("Gifts")
    level:ResumeLevel()
    level:ControlReleaseSkill(false)
    Shooter.Take(number)
  end
  level:ControlReleaseSkill(true)   -- meanwhile no skill can be aimed
  level:PauseLevel()
  UIManager.Open("Gifts", function(parts)
    local isSeen = false   -- a finger that taps on in the heat of the battle chooses nothing
    Game.After(0.5, function() isSeen = true end)
    for i, gift in ipairs(offer) do
      parts[3 + i].text, parts[6 + i].text = table.unpack(Shooter.giftTexts[gift])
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
  -- No gift comes while a boss is introduced.
  if not run or #run.shootMazeEventList == 0 or level.IsPauseBattle then return end
  if table.remove(run.shootMazeEventList, 1) == 1 then
    run:LevelUp()
    level:ChangePowerPoint(math.floor(20 * level:GetPlayer().property.PowerMultiple))
  end
  Shooter.offer = { table.unpack(Shooter.offers[(run.CurrLevel - 2) % #Shooter.offers + 1]) }
  if level:GetAutoBattleType() ~= 0 then return Shooter.Take(1) end
  LetPlayerChoose(level, Shooter.offer)
end

-- Gives the player a gift, whose last two digits tell how often he has taken it.
function Shooter.Take(number)
  local gift, gifts = Shooter.offer[number], Shooter.run.gifts
  Shooter.offer = nil
  game.ShootRoguelikeManager.Instance:AddBuff(gift)
  for i, own in ipairs(gifts) do
    if own // 100 == gift // 100 then
      gifts[i] = own + 1
      return
    end
  end
  table.insert(gifts, gift)
end
