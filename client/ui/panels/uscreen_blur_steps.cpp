// The steps by which a picture is blurred.
#include <algorithm>
#include <cmath>

#include "client/ui/panels/uscreen_blur.h"
#include "engine/base/record.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/rendering.h"

namespace client::Vorn::UI {

using engine::Material;
using engine::RenderTexture;
using engine::toInt;
using engine::Vec2i;

namespace {

// A temporary texture that is given back with its variable, also when a step fails.
class Scratch {
 public:
  // The depth argument is 0, as the steps only copy colors from one texture to the next.
  Scratch(Vec2i size, RenderTexture::Format format)
      : texture_(RenderTexture::temporary(size, 0, format)) {}
  ~Scratch() { engine::release(texture_); }
  // A copy would hold the same texture, and both destructors would release it.
  Scratch(const Scratch&) = delete;

  // Only the references change places, so the texture swapped out is released with the other
  // variable.
  void swap(Scratch& other) { std::swap(texture_, other.texture_); }
  operator const Ref<RenderTexture>&() const { return texture_; }

 private:
  Ref<RenderTexture> texture_;
};

// Copies a texture at once, since the next step may change the material.
void Copy(const Ref<RenderTexture>& from, const Ref<RenderTexture>& to,
          const Ref<Material>& material = none, int pass = -1) {
  auto buffer = New<engine::CommandBuffer>("ScreenBlur");
  buffer->copy(from, to, material, pass);
  engine::Rendering::drawNow(buffer);
}

// Rounds down: 1536 x 864 at 0.8 gives 1228 x 691. Going up again by 1.25, 1228 gives 1535, so the
// way back can end a little short of the full size.
Vec2i Scaled(Vec2i size, float factor) {
  return {toInt(std::floor(factor * static_cast<float>(size.x))),
          toInt(std::floor(factor * static_cast<float>(size.y)))};
}

}  // namespace

void UScreenBlur::Blur(const Ref<RenderTexture>& source, int width, int height) {
  LUA_METHOD(Blur, source, width, height);
  Vec2i size{width, height};
  Scratch picture(size, format_);
  Copy(source, picture, blitMat_, 0);
  // After the swap, `resized` holds the previous picture and releases it at the end of the step,
  // so the textures don't pile up over the iterations.
  auto blurAt = [&](Vec2i next) {
    size = next;
    Scratch resized(size, format_);
    Copy(picture, resized);
    BlurOnce(resized);
    picture.swap(resized);
  };
  // The limit is written back to the public field. With 0 or less, both loops are skipped and the
  // picture is only copied.
  BlurIteration = std::min(BlurIteration, 20);
  for (int i = 0; i < BlurIteration; ++i) {
    Vec2i smaller = Scaled(size, downScaleF);
    // A side of 1 pixel would round down to 0 at the next step, and a texture needs at least one
    // pixel.
    blurAt({std::max(smaller.x, 1), std::max(smaller.y, 1)});
  }
  for (int i = 0; i < BlurIteration; ++i) {
    Vec2i larger = Scaled(size, 1 / downScaleF);
    blurAt({std::min(larger.x, width), std::min(larger.y, height)});
  }
  // This copy also stretches the picture to the full size where the rounding left it smaller.
  Scratch result({width, height}, RenderTexture::Format::Color32);
  Copy(picture, result, blitMat_, 1);
  if (_adjuistColor) AdjustColors(result);
  // `result` is released on return, so the picture has to be copied into the lasting `picture_`.
  ConvertToTexture2D(result, picture_);
}

// Blurs a picture along one axis, then along the other.
void UScreenBlur::BlurOnce(const Ref<RenderTexture>& picture) {
  LUA_METHOD(BlurOnce, picture);
  const Ref<Material>& material = boxFilter ? BoxBlurMat : BlurMat;
  Scratch between({picture->width, picture->height}, format_);
  if (BlurMat) BlurMat->set("_Radius", engine::Vec4{0, BlurRadius, 0, 0});
  // The first pass goes into `between` and the second one back, so the blurred picture ends up in
  // the texture that was passed in, at the same size.
  Copy(picture, between, material, 0);
  if (BlurMat) BlurMat->set("_Radius", engine::Vec4{BlurRadius, 0, 0, 0});
  Copy(between, picture, material, 0);
}

void UScreenBlur::AdjustColors(const Ref<RenderTexture>& picture) {
  LUA_METHOD(AdjustColors, picture);
  if (!adjuistMat) adjuistMat = New<Material>(engine::Shader::find("VornUI/UI-ColorAdjustment"));
  adjuistMat->set("_Brightness", _Brightness);
  adjuistMat->set("_Saturation", _Saturation);
  adjuistMat->set("_Contrast", _Contrast);
  // A draw can't reliably read the texture that it writes, hence the detour through a second one.
  Scratch adjusted({picture->width, picture->height}, picture->format);
  Copy(picture, adjusted, adjuistMat);
  Copy(adjusted, picture);
}

void UScreenBlur::ConvertToTexture2D(const Ref<RenderTexture>& rt,
                                     const Ref<RenderTexture>& target) {
  LUA_METHOD(ConvertToTexture2D, rt, target);
  Copy(rt, target);
}

REGISTER_TYPE(UScreenBlur);

}  // namespace client::Vorn::UI
