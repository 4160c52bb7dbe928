#pragma once
#include "client/core/actions/translation_action.h"
#include "engine/math/curve.h"

namespace client::GameAction {

// A straight move whose pace follows a curve.
class CurveTranslationAction : public TranslationAction {
 public:
  CurveTranslationAction();

  // Without a curve it doesn't start.
  void Start() override;
  void DelayStart(float seconds) override;
  void Tick(float deltaTime) override;

  engine::Curve AnimCurve;  // share of the way by share of the time
  BOOST_DESCRIBE_CLASS(CurveTranslationAction, (TranslationAction), (AnimCurve), (), ())

 private:
  bool HasCurve() const;
};

}  // namespace client::GameAction
