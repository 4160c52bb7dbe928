#pragma once
#include <cmath>
#include <optional>
#include <string>

#include "client/core/lua/value.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"

namespace client::Vorn::ShootingGame {

// A time that the rules write in milliseconds, read into seconds.
struct Millis {
  float& seconds;
};
// The numbers that the rules have for a level of a buff. Answers none, and logs an error, when
// there are fewer than `count`.
std::optional<Args> AskLevel(const std::string& buff, int level, size_t count);
inline void ReadNumber(const Value& number, int& whole) {
  whole = engine::toInt(std::nearbyint(number.As<double>()));
}
inline void ReadNumber(const Value& number, float& real) { real = number.As<float>(); }
inline void ReadNumber(const Value& number, Millis time) {
  time.seconds = number.As<float>() / 1000;
}

// Reads the numbers of a buff's level, one after another. Nothing changes when some are missing.
template <class... Numbers>
bool ReadLevel(const std::string& buff, int level, Numbers&&... numbers) {
  std::optional<Args> answer = AskLevel(buff, level, sizeof...(numbers));
  size_t next = 0;
  if (answer) (ReadNumber((*answer)[next++], numbers), ...);
  return answer.has_value();
}

// A buff that the hero gets during a run. Its stack is its level, and the rules tell each level's
// numbers.
class RunBuff : public BaseBuffObj {
 public:
  void DoStart() override;
  void UpdateStack(int add) override;
  virtual void ReloadBuff();
  virtual void LoadConfig(int level) = 0;
  BOOST_DESCRIBE_CLASS(RunBuff, (BaseBuffObj), (), (), ())
};

// A buff that scales the weapons of a run: their pauses, lengths, reach or speed.
class RunModifier : public RunBuff {
 public:
  virtual float Share() const = 0;  // share by which the weapons change
  BOOST_DESCRIBE_CLASS(RunModifier, (RunBuff), (), (), ())
};

// Defines a buff that a template makes, under the name that the rules know.
#define TEMPLATE_BUFF(Name, Key, ...)                    \
  using Name##Base = __VA_ARGS__;                        \
  class Name : public Name##Base {                       \
   public:                                               \
    BOOST_DESCRIBE_CLASS(Name, (Name##Base), (), (), ()) \
  };                                                     \
  LUA_EXPOSE(Name);                                      \
  const Buffs::Entry<Name> entryOf##Name(EBuffClassType::Key)

}  // namespace client::Vorn::ShootingGame
