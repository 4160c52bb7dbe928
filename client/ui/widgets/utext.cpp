/*
 * Keeps a text's words, colour, font size and links. Beside the colour and gradient on show,
 * origin_ and defaultGradient_ hold what comes back when gray ends. New words or a new size end in
 * UpdateAutoSize, which fits them to the rectangle again. That fit begins in onEnable and is
 * undone in onDisable.
 */
#include "client/ui/widgets/utext.h"

#include "client/core/lua/guarded_listener.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "engine/assets/builtin.h"
#include "engine/device/device.h"

namespace client::Vorn::UI {

using engine::Color;

void UText::setText(const std::string& text) {
  LUA_METHOD(setText, text);
  if (text == ownText()) return;
  isLayoutSizeDirty_ = true;
  LanguageKey.clear();
  TextView::setText(text);
  UpdateAutoSize();
}

void UText::OnLocalize() {
  LUA_METHOD(OnLocalize);
  if (!LanguageKey.empty()) setText(LuaManager::Instance()->GetLuaLanguage(LanguageKey));
}

void UText::setColor(const Color& color) {
  LUA_METHOD(setColor, color);
  const Color now = this->color();
  // A gray text that only fades keeps its own colour for later.
  bool fades = gray_ && color.r == now.r && color.g == now.g && color.b == now.b;
  // With origin_ red at alpha 1, setting the gray tone at alpha 0.5 stores red at alpha 0.5. A
  // different tone replaces origin_ whole.
  origin_ = fades ? Color{origin_.r, origin_.g, origin_.b, color.a} : color;
  TextView::setColor(color);
}

void UText::SetGray(bool gray) {
  LUA_METHOD(SetGray, gray);
  constexpr float tone = 0.67f;
  if (origin_ == Color{0, 0, 0, 0}) origin_ = color();
  // Read only on the way into gray: a second SetGray(true) would find the gradient already off and
  // lose it.
  if (gray && !gray_) defaultGradient_ = hasGradient();
  if (gray || gray_) setHasGradient(!gray && defaultGradient_);
  gray_ = gray;
  setIgnoresColorTags(gray);
  // Goes past this class's setColor, which would store the gray tone as the colour to come back.
  TextView::setColor(gray ? Color{tone, tone, tone, origin_.a} : origin_);
}

// Sets the text's gradient. A gray text shows it when it has its colour again.
void UText::SetGradient(const engine::TextGradient& gradient) {
  LUA_METHOD(SetGradient, gradient);
  setGradient(gradient);
  defaultGradient_ = true;
  setHasGradient(!gray_);
}

void UText::SetFontAsset(const Ref<engine::Font>& fontAsset) {
  LUA_METHOD(SetFontAsset, fontAsset);
  setFont(fontAsset ? fontAsset : engine::Builtin::load<engine::Font>(defaultFontPath));
}

void UText::SetFontSize(int size) {
  LUA_METHOD(SetFontSize, size);
  const float told = static_cast<float>(size);
  setFontSize(told);
  if (!scaleFits_ && !autoSize()) return;
  // The letters have at most this size from now on.
  if (leastFontSize_ == 0) leastFontSize_ = minFontSize();
  // With an authored least size of 18, choosing 12 gives limits of 12 to 12, and choosing 30 later
  // gives 18 to 30 again.
  setFontSizeLimits(std::min(leastFontSize_, told), told);
  autoFontSize_ = told;
  UpdateAutoSize();
}

void UText::SetEditorFontAsset() { LUA_METHOD(SetEditorFontAsset); }

void UText::AddListener(const Delegate<void(const std::string& link)>& callback) {
  LUA_METHOD(AddListener, callback);
  onValueChanged.add(lua::guardedListener(callback));
}

void UText::RemoveListener(const Delegate<void(const std::string& link)>& callback) {
  LUA_METHOD(RemoveListener, callback);
  onValueChanged.remove(callback);
}

void UText::onPointerClick(engine::PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  int link = linkAt(event.position, CameraManager::Instance()->GetUICamera());
  if (link < 0) {  // a label covers its button, which gets the click
    // A press on this text itself ends here, since passing it on would call this method again.
    if (event.pressed != object())
      engine::tell(event.pressed, &ClickHandler::onPointerClick, event);
    return;
  }
  std::string id = links().at(link).id;
  if (id.find("http") != std::string::npos) {
    engine::device().openedAddresses.push_back(id);
  } else {
    onValueChanged(id);
  }
}

void UText::wake() {
  LUA_METHOD(wake);
  TextView::wake();
  OnLocalize();
}

void UText::onEnable() {
  LUA_METHOD(onEnable);
  TextView::onEnable();
  BeginScaleFit();
}

void UText::onDisable() {
  LUA_METHOD(onDisable);
  TextView::onDisable();
  if (!scaleFits_) return;
  // Turns automatic size on again, without which BeginScaleFit would not start at the next
  // onEnable.
  RevertScaleFit();
  scaleFits_ = false;
}

REGISTER_TYPE(UText);

}  // namespace client::Vorn::UI
