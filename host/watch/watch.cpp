#include "host/watch/watch.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>

#include "client/core/lua/machine.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/frame/passes.h"
#include "engine/frame/time.h"
#include "engine/pipeline/rendering.h"

namespace host {

using namespace engine;

namespace {

const Seen* find(const Picture& picture, int64_t id) {
  auto found = picture.find(id);
  return found == picture.end() ? nullptr : &found->second;
}

// How pictures differ: by parts of the screen's height, growth, degrees, part of the full colour, and 1 for
// another look.

using Change = std::array<float, 5>;
constexpr const char* properties[] = {" place", " size", " turn", " colour", " look"};

Change changeOf(const Seen& a, const Seen& b, float scale) {
  float way = distance(a.place, b.place) * scale;
  float growth = std::abs(std::log((a.size + 0.02f) / (b.size + 0.02f)));
  bool canTellTurn = a.size > 0.02f && b.size > 0.02f;
  float turn = canTellTurn ? std::max(angle(a.forward, b.forward), angle(a.up, b.up)) : 0;
  Color from = a.color, to = b.color;
  float colour = std::max({std::abs(from.r - to.r), std::abs(from.g - to.g),
                           std::abs(from.b - to.b), std::abs(from.a - to.a)});
  bool isOther = a.look != b.look && !a.look.empty() && !b.look.empty();
  return {way, growth, turn, colour, isOther ? 1.f : 0.f};
}
Change changeOf(const Seen& a, const Seen& b) { return changeOf(a, b, std::min(a.scale, b.scale)); }

// How far the middle one of three pictures of a thing lies off the way from the first to the last.
Change detour(const Seen& first, const Seen& middle, const Seen& last) {
  float scale = std::min({first.scale, middle.scale, last.scale});
  Change there = changeOf(first, middle, scale), back = changeOf(middle, last, scale),
         way = changeOf(first, last, scale);
  for (size_t i = 0; i < way.size(); ++i) way[i] = (there[i] + back[i] - way[i]) / 2;
  return way;
}

// Names the properties that change by more than a limit and some times of what is usual.
std::string excess(const Change& change, const Change& limit, float times = 0,
                   const Change& usual = {}) {
  std::string names;
  for (size_t i = 0; i < change.size(); ++i) {
    if (change[i] > limit[i] + times * usual[i]) names += properties[i];
  }
  return names;
}

std::string tell(const Seen& seen) {
  char text[200];
  if (seen.isCamera()) {
    std::snprintf(text, sizeof text, "(%.2f, %.2f, %.2f)", seen.place.x, seen.place.y,
                  seen.place.z);
  } else {
    std::snprintf(text, sizeof text, "(%.2f, %.2f; size %.2f; alpha %.1f; %s)", seen.spot.x,
                  seen.spot.y, seen.size, seen.color.a,
                  std::string(seen.look.substr(0, 60)).c_str());
  }
  return text;
}

bool isAtEdge(const Seen& seen) {
  constexpr float edge = 0.1f;
  Vec2i screen = device().screen;
  float width = static_cast<float>(screen.x) / static_cast<float>(screen.y);
  float x = std::min(seen.spot.x, width - seen.spot.x);
  float y = std::min(seen.spot.y, 1 - seen.spot.y);
  return std::min(x, y) < edge;
}

// Whether any camera has moved by more than the limit.
bool hasMoved(const Picture& from, const Picture& to, const Change& limit) {
  return std::ranges::any_of(from, [&](const auto& item) {
    if (!item.second.isCamera()) return false;
    const Seen* after = find(to, item.first);
    return !after || !excess(changeOf(item.second, *after), limit).empty();
  });
}
constexpr Change leap = {0.3f, 1, 10, 1, 1}, sweep = {0.05f, 1, 10, 1, 1};

// The sum of all cameras' places. Those that rest don't count in the difference of two pictures.
Vec3 eyes(const Picture& picture) {
  Vec3 sum;
  for (const auto& [id, seen] : picture) {
    if (seen.isCamera()) sum = sum + seen.place;
  }
  return sum;
}

// The kind of a thing, which is the same at each level of detail.
std::string kindOf(std::string_view of) {
  std::string path(of);
  for (const std::string level : {"_LOD#", "_lod#"}) {
    size_t at = path.find(level);
    if (at != std::string::npos) path.erase(at, level.size());
  }
  return path;
}

// Whether a thing of the same kind is seen at its place.
bool stands(const Picture& picture, const Seen& like) {
  float near = 0.03f + 0.1f * std::min(like.size, 1.f);
  return std::ranges::any_of(picture, [&](const auto& item) {
    const Seen& seen = item.second;
    return seen.inView() && distance(seen.place, like.place) * like.scale < near &&
           (seen.path == like.path || kindOf(seen.path) == kindOf(like.path));
  });
}

}  // namespace

void Watch::Made() {
  Rendering::onEndFrame().add({this, &Watch::look});
  Passes::countLives();
  client::lua::Machine::tasksRest = what_ == For::Late;
}

void Watch::look(const Ref<DrawContext>&) {
  if (!looks_) return;
  last_.push_back(photograph(last_.empty() ? Picture() : last_.back()));
  if (last_.size() > 4) last_.pop_front();
  ++count_;
  if (what_ == For::Moments && last_.size() == 4) findMoments();
}

// The tasks of the rules go on in a frame of their own, at which nobody looks: what they order, or do with
// fingers, is done when the next picture is taken.
void Watch::afterFrame() {
  if (what_ != For::Late || Loop::quitting()) return;
  Loop::step(0);
  findLate(last_[last_.size() - 2], last_.back());
  if (Loop::quitting()) return;
  looks_ = client::lua::Machine::tasksRest = false;
  Loop::step(0);
  looks_ = client::lua::Machine::tasksRest = true;
}

// What comes or goes a picture late isn't counted: nobody sees that.
void Watch::findLate(const Picture& real, const Picture& still) {
  constexpr Change limit = {0.004f, 0.03f, 2, 0.1f, 0.5f};
  bool isCameraLate = hasMoved(real, still, limit);
  for (const auto& [id, now] : real) {
    const Seen* after = find(still, id);
    if (!now.inView() || !after || !after->inView()) continue;
    if (isCameraLate && !now.isCamera()) continue;
    std::string changed = excess(changeOf(now, *after), limit);
    if (!changed.empty()) note("late" + changed, now, tell(now) + " " + tell(*after), 0);
  }
}

// While the camera sweeps through many heights, or leaps elsewhere, each picture is unlike the others, and only its own
// way can be wrong.
void Watch::findMoments() {
  bool movesOn = hasMoved(last_[1], last_[2], sweep), leaps = hasMoved(last_[1], last_[2], leap);
  bool sweeps = movesOn && hasMoved(last_[0], last_[1], sweep);
  for (const auto& [id, now] : last_[1]) {
    bool isNew = !last_[0].contains(id);
    bool isComparable = now.isCamera() || !(isNew ? movesOn || !now.isInReach : sweeps || leaps);
    if (now.isDrawn && isComparable) findMomentOf(id, now);
  }
  if (!sweeps) findGone();
  findGaps();
}

void Watch::findMomentOf(int64_t id, const Seen& now) {
  const Seen *before = find(last_[0], id), *after = find(last_[2], id), *later = find(last_[3], id);
  if (!before && !after && now.isOnScreen && !isAtEdge(now) && !stands(last_[0], now) &&
      !stands(last_[2], now)) {
    note("flash", now, tell(now), 2);
  }
  if (!after || !later || !after->inView() || !later->inView()) return;

  // In a picture longer than a thirtieth of a second all goes further. A fade may take a tenth of one.
  const float delta = Time::unscaledDelta(), longer = std::max(1.f, 30 * delta);
  const Change limit = {0.012f * longer, 0.15f * longer, 25 * longer, std::max(0.25f, 9 * delta),
                        0.5f};
  Change next = changeOf(*after, *later);
  if (!before) {
    std::string changed = excess(changeOf(now, *after), limit, 4, next);
    if (!changed.empty()) note("first" + changed, now, tell(now) + " " + tell(*after), 2);
  } else if (before->inView() && now.isOnScreen && before->look == after->look) {
    // A thing that turns back on its way is no fault, nor is an object that shows another entry of
    // its list.
    std::string changed = excess(detour(*before, now, *after), limit, 1, {next[0]});
    if (!changed.empty()) {
      note("once" + changed, now, tell(*before) + " " + tell(now) + " " + tell(*after), 2);
    }
  }
}

// Finds things that stood still, and aren't there any more. Nobody misses what has faded away.
void Watch::findGone() {
  constexpr float faded = 0.1f;
  constexpr Change rest = {0.01f, 1, 360, 1, 1};
  // After a leap of the camera much is taken away.
  bool isLeft = hasMoved(last_[1], last_[2], leap);
  for (const auto& [id, before] : last_[1]) {
    const Seen *earlier = find(last_[0], id), *now = find(last_[2], id);
    bool isGone = now ? !now->isDrawn : !isLeft && !isAtEdge(before);
    if (!before.inView() || !isGone || !earlier || before.isCamera()) continue;
    if (before.color.a < faded) continue;
    if (!excess(changeOf(*earlier, before), rest).empty()) continue;
    if (stands(last_[2], before)) continue;
    const Vec3 place = eyes(last_[2]);
    gone_.push_back({before, count_, place, place - eyes(last_[1])});
  }
}

// Finds things that went, and soon are there again. What shows only up to some height of the camera may go and come back
// with it.
void Watch::findGaps() {
  constexpr int longest = 15;
  std::erase_if(gone_, [&](const Gone& one) {
    int length = count_ - one.since;
    if (length == 0) return false;
    if (length > longest) return true;
    if (!stands(last_[2], one.seen)) return false;
    bool turnedBack = dot(eyes(last_[2]) - one.eyes, one.way) < 0;
    if (turnedBack) return true;
    note("gap", one.seen, tell(one.seen) + " gone for " + std::to_string(length), length + 1);
    return true;
  });
}

void Watch::note(const std::string& kind, const Seen& seen, const std::string& example,
                 int picturesAgo) {
  Group& group = groups_[{kind, std::string(seen.path)}];
  if (group.count++ > 0) return;
  char time[40];
  std::snprintf(time, sizeof time,
                "at %.2f s: ", Time::unscaledNow() - picturesAgo * Time::unscaledDelta());
  group.first = time + example;
}

std::vector<std::string> Watch::faults() const {
  std::vector<std::string> lines;
  for (const auto& [key, group] : groups_) {
    const auto& [kind, path] = key;
    lines.push_back(std::to_string(group.count) + '\t' + kind + '\t' + path + '\t' + group.first);
  }
  return lines;
}

}  // namespace host
