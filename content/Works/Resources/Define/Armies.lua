-- What the client asks about armies. The bands are those of the camera's heights.
function GetArmLodChangeModel() return "models/prefabs/army_far" end   -- stands for a player's army from afar
function GetArmLodChangeLevel() return 6, 7, 8 end   -- from the first band on, and for monsters from the last
function FormationLodLevel() return 0, 0 end         -- below the second fewer soldiers show, below the first still fewer
function CaculateArmScale()                          -- for each band the least and the greatest scale
  return { 1, 1, 1, 1, 1, 1, 1, 1, 1, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5 }
end
function GetArmTurnShowTime() return 30000 end       -- 100000 are a second
function GetArmTurnHildTime() return 30000 end
function QualityConfig.SimpleModeConfig(on) end

function IsCanDrag(uid, isArmy)                      -- not the armies of others, where a swipe may begin
  local army = isArmy and Client.ArmManager.Instance:GetArmy(uid)
  return not army or army.IsMyself
end
local sizes = { [101] = 1.6, [102] = 1, [103] = 2.5, [104] = 2, [105] = 2.5, [106] = 2, [107] = 2, [108] = 1.5 }   -- how far from a castle's centre shots hit it, by kind
function GetAttackSize(uid)
  local castle = Castles.Get(uid)
  return castle and sizes[castle.CastleType] or 3    -- that of an army
end
function GetSkillRelation(attacker, caster) return 0 end   -- green, red, white or blue, from 0 on
function GetPlaceMonsterArenaConfig() return { { 5, 2 } } end   -- by kind, in steps of 4 units
function GlobalConfig.SoldierTypeEffect() return { [1] = "models/prefabs/fight_infantry" } end
