#pragma once
#include <optional>

#include "client/scene/worn.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/tween.h"

namespace client {

class RCastle;

// The model that stands for a whole castle. A rim of light may glow around it.
class StandInModel {
 public:
  ~StandInModel() { TakeOff(); }

  // Shows the model by the wishes below, or hides it. The castle shows anew when the
  // model has come.
  void Show(bool shows, const Ref<engine::Transform>& below, RCastle& castle);
  void Scale(float next);  // sizes the model at once, as that may change in every frame
  void TakeOff();
  bool Stands() const { return stands_; }  // whether a model has come, and shows

  std::string path;
  engine::Color color = engine::Color::white;
  float angle = 0, size = 1;
  bool isSeen = true;
  bool glows = false;
  engine::Color rimColor = engine::Color::white;

 private:
  void Take();
  void ShowRim(std::optional<engine::Color> rim);
  void EndRim();

  Worn model_;
  bool stands_ = false;
  Weak<engine::Renderer> renderer_;
  std::optional<engine::Color> rim_;  // colour in which the rim glows now
  Ref<engine::Tween> glow_;
};

}  // namespace client
