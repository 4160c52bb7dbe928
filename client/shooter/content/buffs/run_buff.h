#pragma once
#include <cmath>
#include <string>

#include "client/core/lua/value.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"

namespace client::Vorn::ShootingGame {

// What the rules answer for a level of a buff: one number after another.
class LevelNumbers {
 public:
  // Too few of them are an error, and read as nothing.
  LevelNumbers(const std::string& buff, int level, size_t count);

  explicit operator bool() const { return isWhole_; }
  int Whole() { return engine::toInt(std::nearbyint(numbers_.Get<double>(next_++))); }
  float Real() { return numbers_.Get<float>(next_++); }
  float Seconds() { return Real() / 1000; }  // written in milliseconds

 private:
  Args numbers_;
  size_t next_ = 0;
  bool isWhole_ = false;
};

// A buff of a run. Its stack is its level, and the rules tell each level's numbers.
class RunBuff : public BaseBuffObj {
 public:
  void DoStart() override;
  void UpdateStack(int add) override;
  virtual void ReloadBuff();
  virtual void LoadConfig(int level) = 0;
  BOOST_DESCRIBE_CLASS(RunBuff, (BaseBuffObj), (), (), ())
};

// Scales the weapons of a run: their pauses, lengths, reach or speed.
class RunModifier : public RunBuff {
 public:
  virtual float Share() const = 0;  // by which they change
  BOOST_DESCRIBE_CLASS(RunModifier, (RunBuff), (), (), ())
};

// A buff made from a template, by the name that the rules know.
#define TEMPLATE_BUFF(Name, Key, ...)                    \
  using Name##Base = __VA_ARGS__;                        \
  class Name : public Name##Base {                       \
   public:                                               \
    BOOST_DESCRIBE_CLASS(Name, (Name##Base), (), (), ()) \
  };                                                     \
  LUA_EXPOSE(Name);                                      \
  const ClassTable<BaseBuffObj>::Entry<Name> entryOf##Name(EBuffClassType::Key)

}  // namespace client::Vorn::ShootingGame
