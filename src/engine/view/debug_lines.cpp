/*
 * Keeps one list of lines per engine. Add gives a line its countdown, and Expire moves the
 * countdowns on before it drops the lines that are over, so it belongs once in a frame.
 */
#include "engine/view/debug_lines.h"

#include "engine/frame/per_engine.h"

namespace QuarnCore::Engine {
namespace {

std::vector<DebugLines::Line>& KeptLines() {
  return PerEngine<std::vector<DebugLines::Line>>();
}

}  // namespace

void DebugLines::Add(const Vector3& from, const Vector3& to, const Color& tint, float seconds) {
  KeptLines().push_back({from, to, tint, Countdown(seconds)});
}

const std::vector<DebugLines::Line>& DebugLines::All() {
  return KeptLines();
}

void DebugLines::Expire() {
  for (Line& line : KeptLines()) line.Left.Advance();
  std::erase_if(KeptLines(), [](const Line& line) { return line.Left.IsOver(); });
}

}  // namespace QuarnCore::Engine
