/*
 * Records drawing commands as steps that run later, when a DrawContext executes the buffer.
 * Calling a method here draws nothing: it appends a closure with copies or references of what it
 * needs. When a step runs, it notes a line of text for the context's record and, where painting is
 * concerned, also turns to Brush, whose painter may be missing. Steps share state through the
 * context's place, the brush's target and the global shader values, so the order of recording
 * decides what a draw sees.
 */
#include "engine/pipeline/command_buffer.h"

#include "engine/base/json.h"
#include "engine/base/record.h"
#include "engine/painting/brush.h"
#include "engine/painting/model_painter.h"
#include "engine/painting/painting.h"
#include "engine/pipeline/draw_context.h"

namespace engine {
namespace {

constexpr int mostInstances = 1023;  // copies of a mesh that fit into one draw

// A negative pass stands for the whole material: with three passes, -1 counts as 3 and 0 as 1.
int passes(const Material& material, int pass) { return pass < 0 ? material.passCount() : 1; }

// Describes a draw for the record: "draw wall with Stone, part 1, pass 2, _Progress = 0.5".
std::string drawing(const std::string& what, const Material& material, int part, int pass,
                    const std::string& values = "") {
  std::string step = "draw " + what + " with " + material.name();
  if (part > 0) step += ", part " + std::to_string(part);
  // Pass 0 is written out, because only a negative number means that none was chosen. Part 0 is
  // left out: "draw wall with Stone, pass 0".
  if (pass >= 0) step += ", pass " + std::to_string(pass);
  if (!values.empty()) step += ", " + values;
  return step;
}

}  // namespace

// Targets to draw into

void CommandBuffer::setTarget(const DrawTarget& target) {
  // The target is copied, but its name is looked up only when the step runs, as that takes the
  // context. place_.target keeps the name for later steps.
  steps_.push_back([target](DrawContext& context) {
    context.place_.target = context.nameOf(target);
    Brush::setTarget(target);
    context.note("target " + context.place_.target);
  });
}

void CommandBuffer::setTarget(const DrawTarget& colors, const DrawTarget& depth) {
  // The brush gets the colour target alone; the depth target appears in the note.
  steps_.push_back([colors, depth](DrawContext& context) {
    context.place_.target = context.nameOf(colors);
    Brush::setTarget(colors);
    context.note("target " + context.place_.target + ", depth " + context.nameOf(depth));
  });
}

void CommandBuffer::takeTarget(const std::string& name,
                               const RenderTexture::Description& description) {
  // The name is how later steps find the target, and releaseTarget() must use the same one. A note
  // reads "take blur, 960 x 540".
  steps_.push_back([=](DrawContext& context) {
    context.take(name, description);
    context.note("take " + name + ", " + std::to_string(description.size.x) + " x " +
                 std::to_string(description.size.y));
  });
}

void CommandBuffer::releaseTarget(const std::string& name) {
  steps_.push_back([name](DrawContext& context) {
    context.releaseTaken(name);
    context.note("release " + name);
  });
}

void CommandBuffer::clearTarget(bool depth, bool colors, const Color& color) {
  std::string what = depth && colors ? "depth and colour" : depth ? "depth" : "colour";
  // The text is made while recording, so running the step again costs no new conversion.
  std::string step = "clear " + what + (colors ? " to " + toJson(color) : "");
  steps_.push_back([=](DrawContext& context) {
    context.note(step);
    if (ModelPainter* painter = Brush::now()) painter->clear(depth, colors, color);
  });
}

void CommandBuffer::setViewport(const RectInt& area) {
  std::string step = "viewport " + toJson(area);
  steps_.push_back([step](DrawContext& context) { context.note(step); });
}

// Settings for all following draws

void CommandBuffer::setMatrices(const Mat4& view, const Mat4& projection) {
  steps_.push_back([=](DrawContext& context) {
    context.note("view and projection");
    // Applies to draws recorded after this step, until another one sets the view anew.
    if (ModelPainter* painter = Brush::now()) painter->setView(view, projection);
  });
}

void CommandBuffer::setGlobal(ShaderName name, ShaderValue value) {
  steps_.push_back([name, value = std::move(value)](DrawContext& context) {
    // The value is set when the step runs, not when it is recorded, so draws recorded earlier
    // still see the old one. The closure keeps its value, so the buffer can be executed again.
    shaderGlobals().set(name, value);
    context.note(name.text() + " = " + toText(value));
  });
}

void CommandBuffer::setKeyword(const std::string& keyword, bool on) {
  steps_.push_back([keyword, on](DrawContext& context) {
    // Keywords are global too, and stay as they are after the buffer has ended until something
    // sets them again.
    shaderGlobals().setKeyword(keyword, on);
    context.note(keyword + (on ? " on" : " off"));
  });
}

void CommandBuffer::invertCulling(bool inverted) {
  steps_.push_back([inverted](DrawContext& context) {
    context.note(inverted ? "draw the backs" : "draw the fronts");
  });
}

void CommandBuffer::setRawDepth(const DrawTarget& texture, bool raw) {
  steps_.push_back([texture, raw](DrawContext& context) {
    context.note((raw ? "read plain depth of " : "compare depth with ") + context.nameOf(texture));
  });
}

// Draws of renderers and meshes

void CommandBuffer::draw(const Ref<Renderer>& renderer, const Ref<Material>& material, int part,
                         int pass) {
  // The buffer doesn't keep the renderer alive. If it is gone when the step runs, or there is no
  // material, nothing is noted or drawn. The material, in contrast, is held by the closure.
  steps_.push_back([=, renderer = Weak<Renderer>(renderer)](DrawContext& context) {
    Ref<Renderer> present = renderer;
    if (!present || !material) return;
    context.note(drawing(present->name(), *material, part, pass), passes(*material, pass));
    if (ModelPainter* painter = Brush::now()) painter->draw(*present, *material);
  });
}

void CommandBuffer::draw(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material,
                         int part, int pass, const Ref<PropertyBlock>& block) {
  // The block's values are turned into text now, so the note shows them as they were at recording
  // even if the block is changed and used again before the buffer runs.
  std::string values = block ? block->text() : "";
  steps_.push_back([=](DrawContext& context) {
    if (!mesh || !material) return;
    context.note(drawing(mesh->name(), *material, part, pass, values), passes(*material, pass));
    if (ModelPainter* painter = Brush::now()) painter->draw(*mesh, place, *material);
  });
}

void CommandBuffer::drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                                  const Ref<Material>& material, int part, int pass,
                                  const Ref<PropertyBlock>& block) {
  std::string values = block ? block->text() : "";
  auto copies = static_cast<int>(places.size());
  // The places are copied only if painting is on while recording, as they can be many. Their count
  // is kept either way, so the record doesn't depend on painting.
  auto painted = Painting::isOn() ? places : std::vector<Mat4>();
  steps_.push_back([=, painted = std::move(painted)](DrawContext& context) {
    if (!mesh || !material) return;
    std::string what = mesh->name() + " x ";
    // The record counts draws of at most 1023 copies: 2500 copies are noted as 1023, 1023 and 454.
    // Without copies there is no note.
    for (int left = copies; left > 0; left -= mostInstances) {
      std::string count = std::to_string(std::min(left, mostInstances));
      context.note(drawing(what + count, *material, part, pass, values), passes(*material, pass));
    }
    ModelPainter* painter = Brush::now();
    if (!painter) return;
    // The painter has no such limit and gets the copies one by one.
    for (const Mat4& place : painted) painter->draw(*mesh, place, *material);
  });
}

void CommandBuffer::drawScreen(const Ref<Material>& material, int pass) {
  steps_.push_back([=](DrawContext& context) {
    if (!material) return;
    if (ModelPainter* painter = Brush::now()) painter->drawScreen(*material);
    // Part 0 keeps the part out of the text, since the whole target has none.
    context.note(drawing("the whole target", *material, 0, pass), passes(*material, pass));
  });
}

void CommandBuffer::copy(const DrawTarget& source, const DrawTarget& target,
                         const Ref<Material>& material, int pass) {
  steps_.push_back([=](DrawContext& context) {
    // The source is named before place_.target changes, so its name comes from the state in which
    // the step began.
    std::string from = context.nameOf(source);
    context.place_.target = context.nameOf(target);
    Brush::setTarget(target);
    // Brush::copy() is told only the source, so the target must be set before it.
    Brush::copy(source);
    // Copying a target onto itself would read oddly, so the note becomes "copy screen, as it was,
    // to screen".
    if (from == context.place_.target) from += ", as it was,";
    std::string step = "copy " + from + " to " + context.place_.target;
    if (material) step += " with " + material->name();
    if (material && pass >= 0) step += ", pass " + std::to_string(pass);
    // A plain copy counts as one pass; with a material and no chosen pass, the material's passes
    // count.
    context.note(step, material ? passes(*material, pass) : 1);
  });
}

// Named stretches of steps

void CommandBuffer::beginScope(const std::string& name) {
  // A scope only adds its two notes to the record and changes no state. The names aren't compared,
  // so the caller has to pair beginScope() with endScope().
  steps_.push_back([name](DrawContext& context) { context.note("begin " + name); });
}

void CommandBuffer::endScope(const std::string& name) {
  steps_.push_back([name](DrawContext& context) { context.note("end " + name); });
}

}  // namespace engine
