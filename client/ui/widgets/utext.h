#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/ui/text.h"

namespace client::Vorn::UI {

// The text of every screen. It finds its words in the player's language by a key, may size its
// rectangle, shrinks a line that is too long by its scale, turns gray, and tells which of its links
// was clicked.
class UText : public engine::TextView, public engine::ClickHandler, public engine::SelfController {
 public:
  DEFINE_NESTED_ENUM(FitMode, Unconstrained, MinSize, PreferredSize)
  using TextEvent = DelegateList<void(const std::string& link)>;

  static constexpr const char* defaultFontPath = "UIV2/Font/UIFont_LTH_R/FontSDF/UIFont SDF LTH_R";
  static constexpr float scaleMin = 0, scaleMax = 1;

  // Sets the words. The text's key is forgotten, so that they stay when the text is localised
  // again.
  void setText(const std::string& text) override;
  void OnLocalize();
  void setColor(const engine::Color& color) override;
  void SetGray(bool gray);
  void SetGradient(const engine::TextGradient& gradient);
  void SetFontAsset(const Ref<engine::Font>& fontAsset);  // sets the font; none for the default one
  void SetFontSize(int size);
  void SetEditorFontAsset();  // does nothing; for authoring tools

  // How the rectangle takes the size of the text.
  FitMode horizontalFit() const;
  void horizontalFit(FitMode mode);
  FitMode verticalFit() const;
  void verticalFit(FitMode mode);
  // Fits the text to its rectangle, if it has an automatic size and nothing stands below it.
  void UpdateAutoSize();
  float FitScale() const;  // the scale by which the text was shrunk; 1 for its full size
  // Sets the scale that the text has besides that of its fit, which may change with its words.
  void SetOwnScale(const engine::Vec3& scale);

  // The listener hears which link was clicked. Links to web pages open by themselves. A click
  // beside all links goes to the control below the text.
  void AddListener(const Delegate<void(const std::string& link)>& callback);
  void RemoveListener(const Delegate<void(const std::string& link)>& callback);

  void onPointerClick(engine::PointerEvent& event) override;
  float preferredHeight() const override;
  void layOutHorizontally() override;
  void layOutVertically() override;

  std::string LanguageKey;
  bool darkBgStyle = false;  // a setting that only the rules use
  TextEvent onValueChanged;
  BOOST_DESCRIBE_CLASS(
      UText, (engine::TextView),
      (defaultFontPath, scaleMin, scaleMax, LanguageKey, darkBgStyle, onValueChanged), (),
      (m_HorizontalFit, m_VerticalFit, scaleFits_, autoFontSize_, leastFontSize_, fitScale_,
       autoWraps_, autoPivot_, autoAlign_, gray_, origin_, defaultGradient_))

 protected:
  void wake() override;
  void onEnable() override;
  void onResize() override;
  void onDisable() override;

 private:
  void FitSelf();
  void FitSelf(engine::Axis axis, FitMode mode);
  void LayOutParent(engine::Axis axis);
  void BeginScaleFit();
  void FitOneLine(float width, float room);
  void RevertScaleFit();
  void SetFitScale(float scale);
  // Changes the pivot; the rectangle at full size stays where it is.
  void SetPivot(engine::Vec2 pivot);

  FitMode m_HorizontalFit = FitMode::Unconstrained, m_VerticalFit = FitMode::Unconstrained;
  bool isLayoutSizeDirty_ = true;
  float fittedWidth_ = -1;  // the rectangle's width for which its height was worked out
  float fittedSize_ = 0;    // the size of the letters for which the rectangle was fitted
  Weak<engine::Font> fittedFont_;

  // Whether the text is fitted by its scale, and how it looked before.
  bool scaleFits_ = false;
  float autoFontSize_ = 0, fitScale_ = 1;
  float leastFontSize_ = 0;  // the authored one, once the rules have chosen another size
  engine::Vec3 ownScale_ = engine::Vec3::one;
  bool autoWraps_ = false;
  engine::Vec2 autoPivot_;
  engine::HorizontalAlign autoAlign_ = engine::HorizontalAlign::Left;

  bool gray_ = false;
  engine::Color origin_{0, 0, 0, 0};  // the colour that comes back after gray
  bool defaultGradient_ = false;
};

}  // namespace client::Vorn::UI
