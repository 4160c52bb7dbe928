#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Numbers and names that the whole shooting game shares.
class GameDefine : public Object {
 public:
  static inline float LOGIC_STEP = 0.03f;
  static inline engine::Vec2 TILE_SIZE{0.5f, 0.5f};
  static constexpr const char* INVISIBLE_LAYER = "InVisableLayer";
  static inline std::string DEFAULT = "Default";  // layer of visible objects
  // Bullet time: how fast the game runs, how dark the scene becomes, and how dark characters are
  // that stand out in it.
  static inline float SHOOT_TIMESCALE = 0.025f;
  static inline float GLOBAL_DARKNESS = 0.85f;
  static inline float SINGLE_DARKNESS = 0;
  static inline float UNIT_LENGTH = 1;  // a cell of the grids on the ground
  static inline int SHOOT_MAXPOINT = 100;
  static inline int SHOOT_ONEPOINT = 1;
  static constexpr int LIGHT_SABER = 1008;  // id of the light sabre, which each hero has besides
  static inline std::string SHOOT_POWER_AUDIO = "Audio/shoot_pickup";
  static inline std::string BindPointNameGUN = "Gun";
  static inline std::string BindPointNameGUN_01 = "Gun_01";  // place of a second gun on a model
  // Ends of the keys under which the player's progress is saved.
  static inline std::string SHOOT_SAVEPOSITION = "SHOOT_POSITION";
  static inline std::string SHOOT_SAVEEVENT = "SHOOT_FINISHEVENT";
  static inline std::string SHOOT_SVAETASK = "SHOOT_FINISHTASK";
  BOOST_DESCRIBE_CLASS(GameDefine, (Object),
                       (LOGIC_STEP, TILE_SIZE, INVISIBLE_LAYER, DEFAULT, SHOOT_TIMESCALE,
                        GLOBAL_DARKNESS, SINGLE_DARKNESS, UNIT_LENGTH, SHOOT_MAXPOINT,
                        SHOOT_ONEPOINT, SHOOT_POWER_AUDIO, BindPointNameGUN, BindPointNameGUN_01,
                        SHOOT_SAVEPOSITION, SHOOT_SAVEEVENT, SHOOT_SVAETASK),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
