#pragma once
#include <optional>
#include <unordered_map>

#include "client/core/pools/object_pool_manager.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/layout/shape.h"

namespace client::Vorn::ShootingGame {

// Owns all characters of a level: makes them, finds their targets, leads them through their frame.
class CharacterManager : public SceneSingleton<CharacterManager> {
 public:
  void DoAwake();  // for the rules to fill
  void Dispose() override;

  // What the rules tell by id, asked once each.
  CharacterInfo GetCharacterConfigById(int id);
  Ref<WeaponInfo> GetWeaponConfigById(int id);
  Ref<PropertyInfo> GetPropertyConfigById(int id);  // a copy

  // Headings in degrees; a scale, height or width of 0 is the usual one. Without use it only loads its model, to
  // go back to its pool. Its maker is called back when the model stands, which may be at once.
  Ref<ChaState> CreateCharacter(int configId, int level, engine::Vec3 pos, float degree,
                                float scale, float hpHeigth, float hpWidth, bool use,
                                const Delegate<void(Ref<ChaState>)>& callBack);
  Ref<ChaState> CreateMainPlayer(int configId, int level, int skillId,
                                 const std::vector<int>& weaponIdList, engine::Vec3 pos,
                                 float degree);
  Ref<ChaState> CreateTeammate(int configId, int level, engine::Vec3 pos, float degree);
  void AddWeapon(const Ref<ChaState>& chaState, int armsId);
  void CollectWeapon(const Ref<ChaState>& chaState, int armsId);

  Ref<ChaState> PoolSpwn(const std::string& body);
  void PoolClose(const Ref<ChaState>& chaState);
  void AddChaStateInList(const Ref<ChaState>& chaState);
  void RemoveCharacter(const Ref<ChaState>& chaState);  // before the next frame
  void _RemoveCharacter(const Ref<ChaState>& chaState);
  void ChangeChaCamp(const Ref<ChaState>& chaState, ECamp camp);

  void DoUpdate(float deltaTime);
  void SearchTarget(const std::vector<Ref<ChaState>>& attackers,
                    const std::vector<Ref<ChaState>>& candidates);
  void SearchTarget(const Ref<ChaState>& attacker, const std::vector<Ref<ChaState>>& candidates);
  // All of that side who touch the shape; the nearest first, if wanted.
  std::vector<Ref<ChaState>> SearchTargetByPos(Shape shape, engine::Vec3 pivot, float shapeDegree,
                                               ECamp camp, int excludeChaId, bool nearest);

  Ref<ChaState> GetChaStateById(int chaId) const;
  Ref<ChaState> GetChaStateByConfigId(int configId) const;
  Ref<ChaState> GetChaStateByDialogId(int id) const;
  // Nothing when there are none.
  std::optional<std::vector<Ref<ChaState>>> GetAllTower() const;
  std::optional<std::vector<Ref<ChaState>>> GetAllTeamPlayer() const;
  bool CheckIsFullHp() const;
  Ref<ChaState> HasEnemy() const;
  void PauseAllChaAnim();
  void ResumeAllChaAnim();
  void ReleaseChastate(const std::vector<Ref<ChaState>>& characters);

  static inline int characterId = 1;  // the next one's
  static inline std::string baseViewPath = "Models/Prefabs/CharacterObj";
  std::vector<ChaLife> originalOurChars;  // heroes in the order of their making, also dead ones
  std::vector<Ref<ChaState>> ourChars, enemysChars;
  bool MainPlayerLoadFinish = false;
  BOOST_DESCRIBE_CLASS(CharacterManager, (SceneSingleton<CharacterManager>),
                       (characterId, baseViewPath, originalOurChars, ourChars, enemysChars,
                        MainPlayerLoadFinish, characterConfig, propertyConfig, weaponConfig),
                       (), ())

 private:
  using Pool = ObjectPoolManager<ChaState>;
  Pool& PoolOf(const std::string& body);
  void Place(const Ref<ChaState>& character, int level, engine::Vec3 pos, float degree,
             float scale);
  void LoadBody(const Ref<ChaState>& character, const std::string& modelPath);

  std::unordered_map<int, CharacterInfo> characterConfig;
  std::unordered_map<int, Ref<PropertyInfo>> propertyConfig;
  std::unordered_map<int, Ref<WeaponInfo>> weaponConfig;
  std::unordered_map<std::string, Ref<Pool>> chaStatePool_;  // by model
  std::vector<int> removeTemp_;                              // by chaId
};

}  // namespace client::Vorn::ShootingGame
