/*
 * Turns the blended grading settings of the volumes into one lookup texture and hands it to the
 * frame. The pass decides in execute whether the kept texture still serves; if not, Bake releases
 * it, makes a new one, fills the builder material with the settings and draws. The manager also
 * holds the texture and may release it at any time, so the code checks colorLutTarget_ before each
 * use of it as a lookup.
 */
#include "client/render/features/kcolor_grading_lut_pass.h"

#include "client/render/features/krender_featrue_manager.h"
#include "client/render/features/pass_material.h"
#include "engine/pipeline/grading.h"

namespace client::Vorn::Rendering {
namespace {

using engine::Material;
using engine::ShaderName;
using engine::Vec3;
using engine::Vec4;
using engine::Volume;
using Format = engine::RenderTexture::Format;

const ShaderName lutParams = "_Lut_Params", colorBalance = "_ColorBalance";
const ShaderName colorFilter = "_ColorFilter", hueSatCon = "_HueSatCon";
const ShaderName mixerRed = "_ChannelMixerRed", mixerGreen = "_ChannelMixerGreen";
const ShaderName mixerBlue = "_ChannelMixerBlue";
const ShaderName liftName = "_Lift", gammaName = "_Gamma", gainName = "_Gain";
const ShaderName shadowsName = "_Shadows", midtonesName = "_Midtones";
const ShaderName highlightsName = "_Highlights", shaHiLimits = "_ShaHiLimits";
const ShaderName splitShadows = "_SplitShadows", splitHighlights = "_SplitHighlights";
const ShaderName curveMaster = "_CurveMaster", curveRed = "_CurveRed";
const ShaderName curveGreen = "_CurveGreen", curveBlue = "_CurveBlue";
const ShaderName curveHueVsHue = "_CurveHueVsHue", curveHueVsSat = "_CurveHueVsSat";
const ShaderName curveLumVsSat = "_CurveLumVsSat", curveSatVsSat = "_CurveSatVsSat";

// Fills the unused fourth component with 0, since the shader values are set as four-part vectors.
Vec4 Direction(const Vec3& v) { return {v.x, v.y, v.z, 0}; }

void SetBalance(Material& builder) {
  auto mixer = Volume::blended<engine::ChannelMixer>();
  auto colors = Volume::blended<engine::ColorAdjustments>();
  // The mixer's values are percentages: a red of (100, 0, 0) becomes (1, 0, 0), which leaves that
  // channel unmixed.
  constexpr float percent = 0.01f;
  builder.set(colorBalance, Direction(balanceFactors(*Volume::blended<engine::WhiteBalance>())));
  builder.set(colorFilter, toLinear(colors->filter.value));
  builder.set(mixerRed, Direction(mixer->red.value * percent));
  builder.set(mixerGreen, Direction(mixer->green.value * percent));
  builder.set(mixerBlue, Direction(mixer->blue.value * percent));
  // Hue goes from degrees to a fraction of a turn, so 180 becomes 0.5. Saturation and contrast
  // become factors around 1: -100 gives 0, 0 gives 1 and 100 gives 2.
  builder.set(hueSatCon, Vec4{colors->hue.value / 360, colors->saturation.value / 100 + 1,
                              colors->contrast.value / 100 + 1, 0});
}

void SetTones(Material& builder) {
  auto [lift, gamma, gain] = gradingColors(*Volume::blended<engine::LiftGammaGain>());
  builder.set(liftName, lift);
  builder.set(gammaName, gamma);
  builder.set(gainName, gain);
  auto tones = Volume::blended<engine::ShadowsMidtonesHighlights>();
  auto [shadows, midtones, highlights] = gradingColors(*tones);
  builder.set(shadowsName, shadows);
  builder.set(midtonesName, midtones);
  builder.set(highlightsName, highlights);
  // The limits are packed into one vector in the order shadows start, shadows end, highlights
  // start, highlights end. They go in as they are, without the conversion that the colours get.
  builder.set(shaHiLimits, Vec4{tones->shadowsStart.value, tones->shadowsEnd.value,
                                tones->highlightsStart.value, tones->highlightsEnd.value});
  auto [dark, bright] = gradingColors(*Volume::blended<engine::SplitToning>());
  builder.set(splitShadows, dark);
  builder.set(splitHighlights, bright);
}

void SetCurves(Material& builder) {
  auto curves = Volume::blended<engine::ColorCurves>();
  builder.set(curveMaster, curves->master.value);
  builder.set(curveRed, curves->red.value);
  builder.set(curveGreen, curves->green.value);
  builder.set(curveBlue, curves->blue.value);
  builder.set(curveHueVsHue, curves->hueVsHue.value);
  builder.set(curveHueVsSat, curves->hueVsSaturation.value);
  builder.set(curveLumVsSat, curves->luminanceVsSaturation.value);
  builder.set(curveSatVsSat, curves->saturationVsSaturation.value);
}

void SetTonemapping(Material& builder) {
  using Mode = engine::Tonemapping::Mode;
  Mode mode = Volume::blended<engine::Tonemapping>()->mode.value;
  // The material is kept from one bake to the next, so the keyword of an earlier mode would stay
  // on beside the new one. In a mode other than these two, no keyword is set.
  builder.clearKeywords();
  if (mode == Mode::Aces) builder.setKeyword("_TONEMAP_ACES", true);
  if (mode == Mode::Neutral) builder.setKeyword("_TONEMAP_NEUTRAL", true);
}

}  // namespace

// Either material is none if its shader is missing. That stops only the bakes for its own range,
// as Bake picks the material by range.
KColorGradingLutPass::KColorGradingLutPass(const KColorGradingLutFeature::Settings& settings)
    : RenderPass(k_ProfilerTag, settings.renderPassEvent),
      targetName_(settings.InternalGradingLut),
      lutBuilderLdr_(PassMaterial(settings.lutBuilderLdrPS)),
      lutBuilderHdr_(PassMaterial(settings.lutBuilderHdrPS)) {
  // Where the small float format isn't supported, high-range lookups use the same format as normal
  // ones.
  bool hasSmall = engine::RenderTexture::supports(Format::SmallFloat);
  hdrLutFormat_ = hasSmall ? Format::SmallFloat : Format::Color32;
}

void KColorGradingLutPass::execute(const Ref<engine::DrawContext>& context,
                                   const Ref<engine::FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  // High-range colours need another texture than normal ones, so a change of the range draws it
  // anew.
  bool otherRange = colorLutTarget_ && highRange_ != frame->grading.highRange;
  if (_NeedReCalculate || otherRange) Bake(context, frame);
  // Without a texture, as after a bake that found no material, the frame keeps the lookup it came
  // with.
  if (colorLutTarget_) frame->grading.lookup = colorLutTarget_;
}

void KColorGradingLutPass::Bake(const Ref<engine::DrawContext>& context,
                                const Ref<engine::FrameData>& frame) {
  LUA_METHOD(Bake, context, frame);
  // Releasing first keeps old textures from piling up in the manager when every frame bakes. It
  // also means that a missing material leaves no outdated texture behind.
  Cleanup();
  const engine::FrameData::Grading& grading = frame->grading;
  Ref<Material> builder = grading.highRange ? lutBuilderHdr_ : lutBuilderLdr_;
  if (!builder) return;
  // The cube of colours is laid out as a row of square slices: a lookup size of 32 gives 32 slices
  // of 32 by 32, so 1024 by 32 in all.
  int height = grading.lookupSize, width = height * height;
  colorLutTarget_ = engine::RenderTexture::temporary(
      {width, height}, 0, grading.highRange ? hdrLutFormat_ : Format::Color32);
  colorLutTarget_->setName(targetName_);
  // Registering it lets the manager's CleanUP release it along with the others.
  KRenderFeatrueManager::Instance()->Add(colorLutTarget_);
  // Remembered so that execute notices when a later frame has the other range.
  highRange_ = grading.highRange;

  auto size = static_cast<float>(height);
  // Holds the size, half a texel in each direction and the scale that stretches texel positions
  // over the full range. For size 32 these are 32, 0.5 / 1024, 0.5 / 32 and 32 / 31.
  builder->set(lutParams, Vec4{size, 0.5f / static_cast<float>(width), 0.5f / size,
                               engine::divide(size, size - 1)});
  SetBalance(*builder);
  SetTones(*builder);
  SetCurves(*builder);
  // Tone mapping goes only into the high-range lookup, so the keywords are touched on that
  // material alone.
  if (grading.highRange) SetTonemapping(*builder);
  auto buffer = New<engine::CommandBuffer>(k_ProfilerTag);
  buffer->copy(colorLutTarget_, colorLutTarget_, builder, 0);
  context->execute(buffer);
}

void KColorGradingLutPass::Cleanup() {
  LUA_METHOD(Cleanup);
  // The member isn't reset here, because a released texture reads as none.
  KRenderFeatrueManager::LetGo(colorLutTarget_);
}

}  // namespace client::Vorn::Rendering
