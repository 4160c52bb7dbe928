/*
 * Writes one row for each drawn pass of a frame into a text file, with the column names as its
 * first line; addFrame() is to be called once after each frame.
 */
#include "host/drawing_record.h"

#include <boost/algorithm/string/join.hpp>

#include "engine/base/log.h"
#include "engine/frame/time.h"
#include "engine/pipeline/rendering.h"
#include "host/options.h"

namespace host {
namespace {

std::string orDash(const std::string& text) { return text.empty() ? "-" : text; }

}  // namespace

DrawingRecord::DrawingRecord(const std::string& path) : path_(path), file_(path) {
  file_ << "frame\tcamera\tpass\ttarget\tdraws" << std::endl;
  if (!file_) throw WrongCall("--record: can't write " + path);
}

void DrawingRecord::addFrame() {
  if (!file_) return;
  for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
    if (pass.steps.empty()) continue;
    file_ << engine::Time::frame() << '\t' << orDash(pass.camera) << '\t'
          << (pass.name.empty() ? "begin" : pass.name) << '\t'
          << orDash(boost::join(pass.targets, ", ")) << '\t' << pass.draws << '\n';
  }
  // A failed stream stays failed, so the check at the top ends all later calls and this error is
  // logged once.
  if (!file_.flush()) engine::Log::error("The record of drawing ends here: can't write " + path_);
}

}  // namespace host
