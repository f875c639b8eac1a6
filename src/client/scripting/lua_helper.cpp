/*
 * Gives scripts exact unsigned 64-bit arithmetic on decimal texts, screen pictures saved as files,
 * and Lua tables turned into maps. The arithmetic reads its inputs through `Operand`, which
 * forgives bad text, whereas `SplitUInt` parses strictly and throws. The captures resolve their
 * path through `CaptureFile` before a picture is written. The path getters hand out what
 * `GamePath` holds at the time of the call.
 */
#include "client/scripting/lua_helper.h"

#include "client/config/game_path.h"
#include "client/files/file_manager.h"
#include "core/text/strict_numbers.h"
#include "engine/assets/texture.h"
#include "engine/pictures/capture.h"
#include "engine/platform/application.h"
#include "engine/view/camera.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "lua/references.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Client {
namespace {

uint64_t Operand(std::string_view text) {
  uint64_t value = 0;
  // Any outcome but `Done` counts as 0, even if some digits had been read.
  return ReadNumber(text, value) == NumberReading::Done ? value : 0;
}

// Its folder is made.
std::string CaptureFile(const std::string& filePath) {
  std::string folder = GamePath::Instance().ScreenCapturePath;
  // A relative capture folder is taken to lie below the application's persistent folder.
  if (!folder.starts_with('/')) folder = Engine::Application::Settings().PersistentFolder + "/" + folder;
  // `JoinInside` keeps the result within the folder; joining the texts by hand would let a path
  // with ".." leave it.
  const std::string file = IO::JoinInside(folder, filePath);
  IO::CFiles::CreateFile(file);
  return file;
}

Ref<Engine::Texture> Saved(const Ref<Engine::Texture>& picture, const std::string& filePath) {
  Engine::Capture::Save(*picture, CaptureFile(filePath));
  return picture;
}

}  // namespace

std::array<uint32_t, 2> LuaHelper::SplitUInt(std::string_view str) {
  const auto value = ParseNumber<uint64_t>(str);
  // "4294967298" is 2^32 + 2 and gives {2, 1}; `MergeUInt(2, 1)` turns that back into the same
  // text.
  return {static_cast<uint32_t>(value), static_cast<uint32_t>(value >> 32)};
}

int32_t LuaHelper::CompareUInt64(std::string_view n1, std::string_view n2) {
  const uint64_t left = Operand(n1), right = Operand(n2);
  // Yields -1, 0 or 1. The plain difference would wrap and not fit the result: for 1 and 2 this is
  // 0 - 1.
  return (left > right) - (left < right);
}

std::string LuaHelper::AddUInt64Str(std::string_view n1, std::string_view n2) {
  return std::to_string(Operand(n1) + Operand(n2));
}

std::string LuaHelper::SubUInt64Str(std::string_view n1, std::string_view n2) {
  // Unsigned, so "0" minus "1" is "18446744073709551615" and not a negative number.
  return std::to_string(Operand(n1) - Operand(n2));
}

std::string LuaHelper::MulUInt64Str(std::string_view n1, std::string_view n2) {
  return std::to_string(Operand(n1) * Operand(n2));
}

std::string LuaHelper::DivUInt64Str(std::string_view n1, std::string_view n2) {
  const uint64_t divisor = Operand(n2);
  // The check has to come before the division, which is undefined for 0 in C++.
  return std::to_string(divisor ? Operand(n1) / divisor : 0);
}

std::string LuaHelper::ModUInt64Str(std::string_view n1, std::string_view n2) {
  const uint64_t divisor = Operand(n2);
  return std::to_string(divisor ? Operand(n1) % divisor : Operand(n1));
}

float LuaHelper::DecimalDivUInt64Str(std::string_view n1, std::string_view n2) {
  using Wide = unsigned __int128;
  // 128 bits, since the factor 100 would overflow 64 bits for numbers above about 1.8e17.
  const Wide dividend = Wide{Operand(n1)} * 100;
  const Wide divisor = Operand(n2);
  if (divisor == 0) return 0;
  Wide hundredths = dividend / divisor;
  const Wide twiceTheRest = dividend % divisor * 2;
  // Rounds to the nearest hundredth, and a tie to the even one: 1 / 8 is 12 with a rest of 4, a
  // tie that stays at 0.12, while 3 / 8 is 37 with a rest of 4 and goes up to 0.38.
  if (twiceTheRest > divisor || (twiceTheRest == divisor && hundredths % 2 == 1)) ++hundredths;
  return static_cast<float>(static_cast<double>(hundredths) / 100);
}

void LuaHelper::CapruerScreen(const std::string& filePath) {
  // The path is resolved now, so a bad one fails in the caller; the picture itself follows at the
  // end of the frame.
  if (!filePath.empty()) Engine::Capture::SaveScreenAtFrameEnd(CaptureFile(filePath));
}

Ref<Engine::Texture> LuaHelper::CaptureScreen(const std::string& filePath, const Ref<Engine::Camera>& camera,
                                              const Geometry::RectangleF& r) {
  // A camera that is gone is treated like an empty path: no file is made and the result is null.
  return filePath.empty() || !Alive(camera) ? nullptr : Saved(Engine::Capture::OfCamera(*camera, r), filePath);
}

Ref<Engine::Texture> LuaHelper::CaptureScreen(const std::string& filePath, const Geometry::RectangleF& rect) {
  return filePath.empty() ? nullptr : Saved(Engine::Capture::OfScreen(rect), filePath);
}

Ref<HashMap<std::string, Any>> LuaHelper::Table2Dictionary(const Ref<Lua::Table>& table) {
  const auto map = New<HashMap<std::string, Any>>();
  // The value is stored as it comes, so a nested table is not turned into a map of its own.
  for (const auto& [key, value] : table->Pairs()) map->Add(key.ToString(), value);
  return map;
}

Ref<TextMap> LuaHelper::Table2DictionaryStringPair(const Ref<Lua::Table>& table) {
  const auto map = New<TextMap>();
  for (const auto& [key, value] : table->Pairs()) map->Add(key.ToString(), value.ToString());
  return map;
}

const Type* LuaHelper::GetType(std::string_view classname) {
  return Reflection::ReflectionUtil::GetType(classname);
}

std::string LuaHelper::LuaRootPath() {
  return GamePath::Instance().LuaRootPath;
}

std::string LuaHelper::RootPath() {
  return GamePath::Instance().RootPath;
}

std::string LuaHelper::UserInfoPath() {
  return GamePath::Instance().UserInfoPath;
}

}  // namespace QuarnCore::Client
