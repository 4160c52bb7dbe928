// Runs the benchmarks, and compares each thing that must be fast with the bare work: the row `Hits` with `HitsBare`.
// Options are those of the benchmark library; with --benchmark_format it writes the rows themselves.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <utility>

#include "engine/base/log.h"

namespace {

using Run = benchmark::BenchmarkReporter::Run;

std::string asText(double seconds) {
  struct Unit {
    double seconds;
    const char* name;
  };
  constexpr Unit units[] = {{1, "s"}, {1e-3, "ms"}, {1e-6, "us"}, {1e-9, "ns"}};
  const Unit* unit =
      std::ranges::find_if(units, [&](const Unit& one) { return seconds >= one.seconds; });
  if (unit == std::end(units)) --unit;
  char text[32];
  const double number = seconds / unit->seconds;
  std::snprintf(text, sizeof text, "%.*f %s", number < 10 ? 1 : 0, number, unit->name);
  return text;
}

// Why a row has failed, if it has. Releases of the library name this differently.
template <class AnyRun>
const std::string& failureOf(const AnyRun& run) {
  if constexpr (requires { run.skip_message; }) {
    return run.skip_message;
  } else {
    return run.error_message;
  }
}

// The times of a row, which may have run several times.
struct Times {
  void add(const Run& run) {
    const bool isReal = !run.run_name.time_type.empty();
    const double seconds = (isReal ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime()) /
                           benchmark::GetTimeUnitMultiplier(run.time_unit);
    if (run.run_type == Run::RT_Iteration) {
      all.push_back(seconds);
    } else if (run.aggregate_name == "median" && all.empty()) {
      all = {seconds};
    }
    // Such a row has run the bare work itself, and counts how many times as long it takes.
    if (auto ratio = run.counters.find("bare"); ratio != run.counters.end())
      bare = seconds / ratio->second;
  }
  double median() const {
    std::vector<double> sorted = all;
    std::ranges::sort(sorted);
    return sorted.empty() ? 0 : sorted[sorted.size() / 2];
  }

  std::vector<double> all;
  double bare = 0;
};

class Comparison : public benchmark::BenchmarkReporter {
 public:
  explicit Comparison(std::FILE* page) : page_(page) {}

  bool ReportContext(const Context&) override { return true; }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      const std::string name = run.run_name.function_name, arguments = run.run_name.args;
      if (isatty(STDERR_FILENO)) std::fprintf(stderr, "\r\033[K%s", name.c_str());
      if (const std::string& failure = failureOf(run); !failure.empty()) {
        std::fprintf(page_, "%s fails: %s\n", name.c_str(), failure.c_str());
      } else {
        rows_[{name, arguments}].add(run);
      }
    }
  }

  void Finalize() override {
    if (isatty(STDERR_FILENO)) std::fprintf(stderr, "\r\033[K");
    struct Line {
      std::string name;
      double own, bare;
      double times() const { return bare > 0 ? own / bare : 0; }
    };
    std::vector<Line> lines;
    for (const auto& [name, times] : rows_) {
      if (isBare(name.first)) continue;
      const double bare = times.bare > 0 ? times.bare : bareOf(name);
      lines.push_back({name.second.empty() ? name.first : name.first + "/" + name.second,
                       times.median(), bare});
    }
    std::ranges::stable_sort(lines, std::greater(), &Line::times);
    std::fprintf(page_, "%-40s %10s %10s %10s\n", "", "time", "bare work", "compared");
    for (const Line& line : lines) {
      std::fprintf(page_, "%-40s %10s", line.name.c_str(), asText(line.own).c_str());
      if (line.bare > 0)
        std::fprintf(page_, " %10s %9.1fx", asText(line.bare).c_str(), line.times());
      std::fprintf(page_, "\n");
    }
  }

 private:
  using Name = std::pair<std::string, std::string>;  // with the arguments

  static bool isBare(const std::string& name) { return name.ends_with("Bare"); }
  // Of the same arguments, or the only one.
  double bareOf(const Name& name) const {
    auto found = rows_.find({name.first + "Bare", name.second});
    if (found == rows_.end()) {
      found = std::ranges::find(rows_, name.first + "Bare",
                                [](const auto& row) { return row.first.first; });
    }
    return found == rows_.end() ? 0 : found->second.median();
  }

  std::FILE* const page_;
  std::map<Name, Times> rows_;
};

}  // namespace

int main(int count, char** options) {
  const bool wantsRows = std::any_of(options, options + count, [](std::string_view option) {
    return option.starts_with("--benchmark_format");
  });
  benchmark::Initialize(&count, options);
  if (benchmark::ReportUnrecognizedArguments(count, options)) return 1;
  engine::Log::setFilter(engine::Log::Level::Error);
  // The table stands alone: what the rules print goes nowhere.
  Comparison comparison(std::exchange(stdout, std::fopen("/dev/null", "w")));
  benchmark::RunSpecifiedBenchmarks(wantsRows ? nullptr : &comparison);
  benchmark::Shutdown();
}
