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
  void DoAwake();  // does nothing until the rules replace it
  void Dispose() override;

  // What the rules tell of characters, weapons and attributes by id. Each is asked for once.
  CharacterInfo GetCharacterConfigById(int id);
  Ref<WeaponInfo> GetWeaponConfigById(int id);
  Ref<PropertyInfo> GetPropertyConfigById(int id);  // a copy of the attributes, free to change

  // Makes a character. Headings are in degrees; a scale, height or width of 0 is the usual one.
  // Without `use` the character only loads its model, to wait in its pool. `callBack` is called
  // when the model is there, which may be at once.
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
  void RemoveCharacter(const Ref<ChaState>& chaState);  // the character goes before the next frame
  void _RemoveCharacter(const Ref<ChaState>& chaState);
  void ChangeChaCamp(const Ref<ChaState>& chaState, ECamp camp);

  void DoUpdate(float deltaTime);
  void SearchTarget(const std::vector<Ref<ChaState>>& attackers,
                    const std::vector<Ref<ChaState>>& candidates);
  void SearchTarget(const Ref<ChaState>& attacker, const std::vector<Ref<ChaState>>& candidates);
  // All characters of a side who touch the shape. With `nearest` the nearest one comes first.
  std::vector<Ref<ChaState>> SearchTargetByPos(Shape shape, engine::Vec3 pivot, float shapeDegree,
                                               ECamp camp, int excludeChaId, bool nearest);

  Ref<ChaState> GetChaStateById(int chaId) const;
  Ref<ChaState> GetChaStateByConfigId(int configId) const;
  Ref<ChaState> GetChaStateByDialogId(int id) const;
  // Towers and teammates of the player's side; nothing when there are none.
  std::optional<std::vector<Ref<ChaState>>> GetAllTower() const;
  std::optional<std::vector<Ref<ChaState>>> GetAllTeamPlayer() const;
  bool CheckIsFullHp() const;
  Ref<ChaState> HasEnemy() const;
  void PauseAllChaAnim();
  void ResumeAllChaAnim();
  void ReleaseChastate(const std::vector<Ref<ChaState>>& characters);

  static inline int characterId = 1;  // id of the next character
  static inline std::string baseViewPath = "Models/Prefabs/CharacterObj";
  std::vector<ChaLife> originalOurChars;  // heroes in the order in which they came, dead ones, too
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
  std::unordered_map<std::string, Ref<Pool>> chaStatePool_;  // pools by model
  std::vector<int> removeTemp_;  // ids of characters to remove before the next frame
};

// The function of the rules that tells of a character.
const char* QuestionAboutCharacter(int id);

}  // namespace client::Vorn::ShootingGame
