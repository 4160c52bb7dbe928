#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/frame/input.h"
#include "engine/testing.h"

// The same hand on different phones. Whatever it does there must come to the same, within a tenth:
//
//   for (const Phone& phone : phones) {
//     SCOPED_TRACE(phone.name());
//     play(engine, phone, {{.from = {500, 800}, .to = {500, 500}, .lands = 0.1, .lifts = 0.3}});
//     ...
//   }

// How many pictures a phone draws and how often its screen reports, a second. One picture may take
// a third of a second.
struct Phone {
  int pictures, reports;
  double breaks = -1;  // seconds from the beginning to the long picture

  std::string name() const {
    return std::to_string(pictures) + " pictures, " + std::to_string(reports) + " reports" +
           (breaks >= 0 ? ", and a break" : "");
  }
};
inline const Phone phones[] = {
    {60, 120}, {15, 60},  {15, 90},   {30, 60},    {30, 120},       {60, 60},      {60, 90},
    {120, 60}, {120, 90}, {120, 120}, {30, 60, 0}, {30, 120, 0.05}, {60, 90, 0.1}, {60, 120, 0.15}};

// A finger that goes evenly from one place to another.
struct Stroke {
  engine::Vec2 from, to;
  double lands = 0, lifts = 0.1;  // seconds from the beginning
};

inline void play(const Phone& phone, const std::vector<Stroke>& strokes,
                 const std::function<void(double seconds)>& frame) {
  struct Event {
    double time;
    size_t stroke;
    enum { Lands, Moves, Lifts } what;
  };
  std::vector<Event> events;
  for (size_t i = 0; i < strokes.size(); ++i) {
    const Stroke& stroke = strokes[i];
    events.push_back({stroke.lands, i, Event::Lands});
    for (int report = 0; report < stroke.lifts * phone.reports; ++report) {
      double time = static_cast<double>(report) / phone.reports;
      if (time > stroke.lands) events.push_back({time, i, Event::Moves});
    }
    events.push_back({stroke.lifts, i, Event::Moves});
    events.push_back({stroke.lifts, i, Event::Lifts});
  }
  std::ranges::stable_sort(events, {}, &Event::time);

  std::map<size_t, int> fingers;
  bool hasBroken = phone.breaks < 0;
  double now = 0;
  for (size_t next = 0; next < events.size();) {
    const bool breaks = !hasBroken && now >= phone.breaks;
    hasBroken |= breaks;
    const double seconds = breaks ? 0.3 : 1.0 / phone.pictures;
    now += seconds;
    for (; next < events.size() && events[next].time <= now; ++next) {
      const auto& [time, i, what] = events[next];
      const Stroke& stroke = strokes[i];
      const double ago = now - time;
      const auto part = static_cast<float>((time - stroke.lands) / (stroke.lifts - stroke.lands));
      if (what == Event::Lands) fingers[i] = engine::Input::press(stroke.from, ago);
      if (what == Event::Moves) {
        engine::Input::move(fingers[i], lerp(stroke.from, stroke.to, part), ago);
      }
      if (what == Event::Lifts) engine::Input::lift(fingers[i], ago);
    }
    frame(seconds);
  }
  for (double left = 4; left > 0; left -= 1.0 / phone.pictures) frame(1.0 / phone.pictures);
}
inline void play(engine::TestEngine& engine, const Phone& phone,
                 const std::vector<Stroke>& strokes) {
  play(phone, strokes, [&engine](double seconds) { engine.step(seconds); });
}
