// The part of UIHelper for colours, fades and texts.
#include "client/core/logger.h"
#include "client/core/text/text_format.h"
#include "client/core/text/utf16.h"
#include "client/ui/panels/ui_helper.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/uraw_image.h"
#include "client/ui/widgets/utext.h"
#include "engine/graphics/renderer.h"
#include "engine/math/color_text.h"
#include "engine/motion/emitter.h"

namespace client {

using engine::Color;
using engine::Tween;

// Visits images, buttons and raw images in turn, and texts just on request. Calling it with `gray`
// off takes the gray away again, but texts that were made gray need `bContainText` for that, too.
void UIHelper::SetChildGray(const Ref<Transform>& root, bool gray, bool bContainText,
                            bool btnInteractable) {
  LUA_STATIC(UIHelper, SetChildGray, root, gray, bContainText, btnInteractable);
  using namespace Vorn::UI;
  if (!root) return;
  Ref<SceneObject> object = root->object();
  for (const auto& image : object->allInChildren<UImage>(true)) image->SetGray(gray);
  for (const auto& button : object->allInChildren<UButton>(true)) {
    // A button that gets its colour back can be pressed whatever btnInteractable says; the flag
    // counts for gray ones: gray with false gives false, not gray with false gives true.
    button->SetGray(gray, !gray || btnInteractable);
  }
  for (const auto& image : object->allInChildren<URawImage>(true)) image->SetGray(gray, 1);
  if (!bContainText) return;
  for (const auto& text : object->allInChildren<UText>(true)) text->SetGray(gray);
}

Color UIHelper::HexToColor(const std::string& hex) {
  LUA_STATIC(UIHelper, HexToColor, hex);
  // Adds the mark that readColor expects, so "ff8000" is read as "#ff8000". Texts under six
  // characters are refused before they get there, and characters after the eighth are ignored.
  auto color = hex.size() < 6 ? std::nullopt : engine::readColor("#" + hex.substr(0, 8));
  if (!color) throw std::invalid_argument("Not a colour: " + hex);
  return *color;
}

void UIHelper::SetTextGradientColor(const Ref<Vorn::UI::UText>& target, const std::string& c1,
                                    const std::string& c2, const std::string& c3,
                                    const std::string& c4) {
  LUA_STATIC(UIHelper, SetTextGradientColor, target, c1, c2, c3, c4);
  if (!target) return;
  // All four colours are read before the call, so if one of them throws, the text keeps its old
  // gradient. With a null target they aren't read at all, and a bad colour goes unnoticed.
  target->SetGradient({HexToColor(c1), HexToColor(c2), HexToColor(c3), HexToColor(c4)});
}

void UIHelper::ChangeGfxStartColor(const Ref<Transform>& child, Color color) {
  LUA_STATIC(UIHelper, ChangeGfxStartColor, child, color);
  for (const auto& particles : child->object()->allInChildren<engine::Emitter>(true)) {
    // The colour is set before the restart, so that the new run has it from its beginning. The
    // object itself must not be null.
    particles->startColor = color;
    particles->stop(false, true);
    particles->play();
  }
}

void UIHelper::ChangeGfxBaseColor(const Ref<Transform>& child, Color color) {
  LUA_STATIC(UIHelper, ChangeGfxBaseColor, child, color);
  // Takes the renderers of this object alone, unlike ChangeGfxStartColor, which also reaches those
  // below it.
  for (const auto& particles : child->object()->all<engine::ParticleRenderer>()) {
    // A renderer without a material is passed over.
    if (auto material = particles->material()) material->set("_BaseColor", color);
  }
}

void UIHelper::Kill(const Ref<Tween>& tween) {
  LUA_STATIC(UIHelper, Kill, tween);
  engine::kill(tween);
}

Ref<Tween> UIHelper::TweenToDelay(float delayedTimer, const Delegate<void()>& callBack) {
  LUA_STATIC(UIHelper, TweenToDelay, delayedTimer, callBack);
  // A tween used as a clock: it runs from 0 to 1 in delayedTimer seconds of real time, and its
  // setter throws the value away. The caller can hand the result to Kill to call the delay off.
  return engine::tweenTo<float>([] { return 0.0f; }, [](float) {}, 1, delayedTimer)
      ->byRealTime()
      ->onComplete(callBack);
}

Ref<Tween> UIHelper::SetMatFProperty(const Ref<engine::Graphic>& graphic,
                                     const std::string& propertyName, float startValue,
                                     float endValue, float duration, const Delegate<void()>& finish,
                                     bool bImmediate) {
  LUA_STATIC(UIHelper, SetMatFProperty, graphic, propertyName, startValue, endValue, duration,
             finish, bImmediate);
  // Without a graphic or a property name, `finish` isn't called either.
  if (!graphic || propertyName.empty()) return none;
  // Asks for the material at each step, so a material that is exchanged during the tween gets the
  // later values. The captured reference keeps the graphic's object alive as long as the tween
  // holds the setter.
  auto set = [graphic, propertyName](float value) {
    if (auto material = graphic->material()) material->set(propertyName, value);
  };
  if (bImmediate) {
    set(endValue);
    return none;
  }
  // The tween starts from startValue, whatever number the material has at that moment.
  return engine::tweenTo<float>([startValue] { return startValue; }, set, endValue, duration)
      ->owner(graphic)
      ->onComplete(finish);
}

std::string UIHelper::CSStringFormat(const std::string& key, const Rest& args) {
  LUA_STATIC(UIHelper, CSStringFormat, key, args);
  try {
    // Arguments that don't fit the text are logged, and the caller gets the unformatted key
    // instead of an exception. Other exceptions pass through.
    return FormatText(key, args);
  } catch (const BadFormat&) {
    Logger::LogError("{0} 参数错误 传过来{1} (the text wants other arguments than it got)",
                     {key, static_cast<int>(args.size())});
    return key;
  }
}

std::string UIHelper::CSStringSub(const std::string& str, int start, int len) {
  LUA_STATIC(UIHelper, CSStringSub, str, start, len);
  std::u16string text = ToUtf16(str);
  // An empty text is answered before the range is tested, so it accepts any start and length.
  if (text.empty()) return str;
  // The sum is made in 64 bits, since two large ints could overflow. Places count from 0: in
  // "abcd", start 1 and length 3 give 4 <= 4 and the answer "bcd", while length 4 throws.
  bool isInside = start >= 0 && len >= 0 && int64_t{start} + len <= std::ssize(text);
  if (!isInside) throw std::out_of_range("Outside of the text: " + str);
  return FromUtf16(text.substr(start, len));
}

int UIHelper::CSStringLen(const std::string& str) {
  LUA_STATIC(UIHelper, CSStringLen, str);
  // A character beyond the 16-bit range, such as an emoji, counts as two, which matches the places
  // that CSStringSub takes.
  return static_cast<int>(ToUtf16(str).size());
}

}  // namespace client
