#pragma once

#include <array>
#include <string>

#include "core/collections/text_map.h"
#include "geometry/shapes/rectangle.h"
#include "reflection/any.h"

namespace QuarnCore::Lua {
class Table;
}
namespace QuarnCore::Engine {
class Camera;
class Texture;
}  // namespace QuarnCore::Engine

namespace QuarnCore::Client {

// Chores around scripts: large numbers as texts, pictures of the screen, tables as maps. Main thread only.
struct LuaHelper {
  // ---- Unsigned 64-bit numbers as decimal texts. One that is none counts as 0; results wrap round ----

  static std::string MergeUInt(uint32_t n1, uint32_t n2) { return std::to_string(uint64_t{n2} << 32 | n1); }
  // The low half, then the high one. This alone fails for a text that is no such number.
  static std::array<uint32_t, 2> SplitUInt(std::string_view str);
  static int32_t CompareUInt64(std::string_view n1, std::string_view n2);
  static std::string AddUInt64Str(std::string_view n1, std::string_view n2);
  static std::string SubUInt64Str(std::string_view n1, std::string_view n2);
  static std::string MulUInt64Str(std::string_view n1, std::string_view n2);
  // For a divisor of 0: "0", `n1`, and 0. The last has two decimals.
  static std::string DivUInt64Str(std::string_view n1, std::string_view n2);
  static std::string ModUInt64Str(std::string_view n1, std::string_view n2);
  static float DecimalDivUInt64Str(std::string_view n1, std::string_view n2);

  // ---- PNG files in the capture folder, which a path may not leave. An empty path does nothing and gives none ----

  // The whole screen, at the end of the frame.
  static void CapruerScreen(const std::string& filePath);
  static Ref<Engine::Texture> CaptureScreen(const std::string& filePath, const Ref<Engine::Camera>& camera,
                                            const Geometry::RectangleF& r);
  static Ref<Engine::Texture> CaptureScreen(const std::string& filePath, const Geometry::RectangleF& rect);

  // ---- By the texts of the keys; two with the same text are a DuplicateKeyError ----

  static Ref<HashMap<std::string, Any>> Table2Dictionary(const Ref<Lua::Table>& table);
  static Ref<TextMap> Table2DictionaryStringPair(const Ref<Lua::Table>& table);

  static const Type* GetType(std::string_view classname);

  static std::string LuaRootPath();
  static std::string RootPath();
  static std::string UserInfoPath();

  // The client keeps no such files.
  static void SaveUserJsonFile(const std::string& /*savePath*/, const std::string& /*content*/) {}
  static std::string ReadUserJsonFile(const std::string& /*filePath*/) { return ""; }
};

}  // namespace QuarnCore::Client
