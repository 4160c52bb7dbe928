// All skills and buffs at once, with any numbers, on characters that come, die, change sides and go at any moment.
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "engine/graphics/renderer.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Plays a level in which random deeds happen to random characters, then takes all skills and buffs
// away and checks that nobody keeps a trace of them. The constructor replaces the Lua functions
// that answer with skill and buff records and defines `Act()`, which the test calls on some of the
// frames. What is checked is only the state after the cleanup and that the game still runs in each
// frame, not the damage or the effect of a single skill.
class SkillPlay : public LevelTest {
 protected:
  SkillPlay() {
    AudioManager::Instance()->Start();
    AudioManager::Instance()->Mute(EAudioLayer::Sound, true);
    // The original functions are kept in `sample` before they are replaced, and the new ones call
    // them. About half of the lookups get the true record, the others a copy with odd numbers such
    // as 0, -1 or 5000, so the same id can answer differently each time. `Act()` first adds an
    // enemy while there are fewer than 12, then does one deed to one character of either side.
    // Killing, pooling and changing sides leave the main player out, because the level has to go
    // on.
    Run(R"(
      local game, Vec3 = Client.Vorn.ShootingGame, Client.engine.Vec3
      local function Any(list) return list[math.random(#list)] end
      local function Spot() return Vec3(math.random(-15, 15), 0, math.random(-15, 15)) end
      local function Number() return Any { 0, 0, 1, 2, 3, 0.5, 10, 50, 1000, 5000, -1 } end

      -- Records of any numbers, some too short.
      local sample = { skill = GetSkillNatvInfo, buff = GetBuffNatvInfo }
      local skills, buffs = {}, {}
      for id = 100001, 100002 do skills[#skills + 1] = id end
      for id = 100101, 911201, 100 do if sample.skill(id) then skills[#skills + 1] = id end end
      for id = 2201, 400601, 100 do if sample.buff(id) then buffs[#buffs + 1] = id end end
      function GetSkillNatvInfo(id)
        local skill = sample.skill(id)
        if not skill or math.random(2) == 1 then return skill end
        skill = setmetatable({}, { __index = skill })
        local wild = { id = id, resPath1 = "models/effects/blow" }
        for _, name in ipairs { "skillType", "releaseType", "resPath2", "resPath3", "buffId1", "buffId2" } do
          wild[name] = skill[name]
        end
        for _, name in ipairs { "fixedDamage", "damagePer", "releaseDistance", "skillAnimDuration", "cooldown" } do
          wild[name] = Number()
        end
        return wild
      end
      function GetBuffNatvInfo(id)
        local buff = sample.buff(id) or { args = { 0, 0 }, id = id }
        if math.random(2) == 1 then return buff end
        local wild = { id = id, buffType = buff.buffType, effectId = buff.effectId, maxStack = math.random(0, 3),
                       tickTime = Any { 0, 0, 0.1, 1 }, firestTick = true, duration = math.random(0, 5), args = {} }
        for i = 1, math.random(0, 6) do wild.args[i] = Number() end
        return wild
      end
      for name, answer in pairs(ShootRogueBuffConfig) do
        ShootRogueBuffConfig[name] = function(level)
          local numbers = { answer(level) }
          if #numbers > 3 and math.random(2) == 1 then for i = 1, #numbers do numbers[i] = math.min(Number(), 10) end end
          return table.unpack(numbers)
        end
      end

      local function Characters() return game.CharacterManager.Instance end
      local function Somebody()
        local all = {}
        for _, side in ipairs { Characters().ourChars, Characters().enemysChars } do
          for _, one in ipairs(side) do all[#all + 1] = one end
        end
        return Any(all)
      end
      local acts = {
        function(one)
          one:SetAttackTarget(Somebody())
          game.ShootSkillManager.Instance:PlaySkill(one, Any(skills))
        end,
        function(one)
          local manager = game.ShootSkillManager.Instance
          manager:AddActiveSkill(one, Any(skills))
          local slots = #manager.activeSkillList
          if slots > 0 then
            manager:PlayActiveSkill(slots - 1, Any { false, Somebody() } or nil, Any { Vec3(), Spot() }, Client.engine.Quat())
          end
        end,
        function(one) one:AddBuff(game.ShootBuffManager.Instance:CreateBuffObj(one, Any(buffs))) end,
        function(one) one:AddBuff(game.ShootBuffManager.Instance:CreateBuffObj(one, Any(buffs))) end,
        function(one) one.transform:setPosition(Spot()) end,
        function(one) if not one.IsMainPlayer then one:Kill(math.random(2) == 1, false) end end,
        function(one) if not one.IsMainPlayer then Characters():PoolClose(one) end end,
        function(one) if not one.IsMainPlayer then Characters():ChangeChaCamp(one, math.random(0, 2)) end end,
        function(one) one:ForceChangeHP(math.random(1000)) end,
      }
      function Act()
        if #Characters().enemysChars < 12 then
          Characters():CreateCharacter(Any { 3005, 3005, 2002 }, 1, Spot(), 180, 1, 0, 0, true, nil)
        end
        Any(acts)(Somebody())
      end
      function ShootMazeCheckPlayerResurrection() return true end   -- the scout never dies
    )");
    // `Act()` draws this kind two times out of three. Its body is given no time to lie there after
    // death.
    Know("RoleBaseEnemy", 3005,
         "{ chaType = 6, modelPath = 'models/prefabs/shoot_hero', attributeId = 200, corpseTime = "
         "0 }");
  }

  static std::vector<Ref<ChaState>> Everybody() {
    // This is a copy, so the callers can go through it while the manager's own lists change.
    auto all = CharacterManager::Instance()->ourChars;
    for (const auto& one : CharacterManager::Instance()->enemysChars) all.push_back(one);
    return all;
  }
  static Ref<engine::SkinnedRenderer> Body(const Ref<ChaState>& one) {
    return one->transform->object()->inChildren<engine::SkinnedRenderer>(true);
  }
};

// For a longer play set SKILL_FRAMES=100000, for another one SKILL_SEED=2.
TEST_F(SkillPlay, LeavesNobodyHiddenHeldOrImmune) {
  // Lua and C++ draw from separate generators. Both get the same seed, so that a play can be
  // repeated from its number.
  int seed = setting("SKILL_SEED", 1);
  Run("math.randomseed(" + std::to_string(seed) + ")");
  random.seed(seed);
  // The time limit is far beyond the length of the play, or the level would end during a long one.
  Begin("", "", "maxTime = 10000000");
  for (int i = setting("SKILL_FRAMES", 1000); i-- > 0;) {
    if (chance(3)) Run("Act()");
    for (const auto& one : Everybody()) {
      // A model may come without a renderer, but the last check reads whether the body is shown,
      // so it gets one here. This is done in each frame because characters keep arriving.
      if (one->transform && !Body(one)) one->transform->object()->add<engine::SkinnedRenderer>();
    }
    frame();
    // Stops at the first frame in which the game is gone, as the rest would tell nothing more.
    ASSERT_TRUE(ShootGameManager::InstanceIfAlive());
  }
  // The order matters: skills go first, then the buffs that are left, and 60 frames let what is
  // still running come to its end. Only then must the values below be back at their start.
  ShootSkillManager::Instance()->Dispose();
  for (const auto& one : Everybody()) {
    for (const auto& [id, buff] : one->buffs) one->RemoveBuff(id, true);
  }
  frames(60);
  for (const auto& one : Everybody()) {
    // The dead and those without a model are left out, since they needn't be selectable or shown.
    if (one->IsDead || !one->transform) continue;
    SCOPED_TRACE(one->characterInfo.name);
    // A skill or buff that takes something and gives it back only on its normal way out would
    // leave a rest here, for example when its owner changed sides in between.
    EXPECT_EQ(one->immuneTime(), 0);
    EXPECT_EQ(one->controlState(), ChaControlState::origin);
    EXPECT_EQ(one->_baseProp->cannotBeSelected, 0);
    EXPECT_TRUE(Body(one)->enabled());
  }
  // The wild numbers may or may not lead to these two messages, depending on the seed. Each is
  // therefore expected only if it was logged.
  for (const char* slip : {"no attribute has the number", "isn't 0 or more"}) {
    if (engine.logged(slip)) engine.expectError(slip);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
