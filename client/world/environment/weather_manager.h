#pragma once
#include "client/core/manager_base.h"

namespace client {

enum class WeatherEnum { None = -1, Fine, Rain, Max };
BOOST_DESCRIBE_ENUM(WeatherEnum, None, Fine, Rain, Max)

// The weather that the rules choose. While it is stopped or isn't shown, a change is
// only remembered.
class WeatherManager : public ManagerBase<WeatherManager> {
 public:
  void Init();  // shows the weather from now on
  void Tick(float deltaTime) override;
  // Tells whether there is a world, and a picture quality that has weather. Rain begins and
  // ends with both.
  void Show(bool shows);

  void Run();
  void Stop();
  void Pause(int wEum);  // the weather looks fine for a while; any number will do
  void Resume();
  void Resume(bool fine);  // goes on with fine weather in any case
  void ChangeWeather(int wEum);
  int GetCurWeather() const;
  void SetFine(bool fadeOut);
  void SetRain();
  BOOST_DESCRIBE_CLASS(WeatherManager, (ManagerBase<WeatherManager>), (), (), ())

 private:
  bool IsRain() const;
  bool Rains() const;  // whether it rains where the player sees it
  void FollowRain(bool rained);
  void EndRain(bool fadeOut);

  bool isRun_ = false, isShown_ = false;
  int curEum_ = static_cast<int>(WeatherEnum::None);
};

}  // namespace client
