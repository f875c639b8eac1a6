/*
 * Writes system reports as text for developers. Most reports have a labelled part, whose values
 * are looked up by property name among static "facts" classes, followed by a sorted dump of all
 * static members of the same class. `GetDesc` picks the report by its enum value. `AppendMembers`
 * does the listing for the reports and for the two public append methods, which take any type or
 * object. What cannot be answered is written as "not available" so that the line still appears.
 */
#include "client/developer/sys_info_util.h"

#include <algorithm>
#include <span>

#include "client/developer/engine_facts.h"
#include "client/developer/memory_util.h"
#include "client/sdk/service_sdks.h"
#include "core/text/compare.h"
#include "core/text/number_text.h"
#include "engine/not_available.h"
#include "engine/platform/device.h"
#include "engine/view/screen.h"
#include "reflection/access/property_util.h"
#include "reflection/text/parser.h"

namespace QuarnCore::Client::DebugTool {

using Reflection::PropertyUtil;

// `GetDesc` uses these values as indexes into its table of reports.
QUARN_DESCRIBE_ENUM(ESysInfo) {
  d.Enum("DebugTool.ESysInfo");
  QUARN_VALUE(SysInfo);
  QUARN_VALUE(ScreenInfo);
  QUARN_VALUE(InputInfo);
  QUARN_VALUE(AppInfo);
  QUARN_VALUE(QualityInfo);
  QUARN_VALUE(MemoryInfo);
  QUARN_VALUE(CustomInfo);
  QUARN_VALUE(OtherInfo);
}

namespace {

constexpr const char* kNotAvailable = "not available";

// One line of a report. Its value is the property of that name among the engine's facts, if there is one.
struct ReportLabel {
  // May be empty; the line then starts with the property name in brackets.
  const char* words;
  // Matched as text at run time, so renaming a property among the facts turns its line into "not
  // available" without a compile error.
  const char* property;
  const char* unit = "";
};

// clang-format off
constexpr ReportLabel kDeviceLabels[] = {
    {"操作系统", "OperatingSystem"},
    {"系统内存", "MemoryMegabytes", "(MB)"},
    {"处理器", "Processor"},
    {"处理器数量", "ProcessorCount"},
    {"", "ComputeShaders"},
    {"", "VertexComputeBuffers"},
    {"", "FragmentComputeBuffers"},
    {"", "MipmapStreaming"},
    {"处理器主频", "ProcessorMegahertz", "(MHz)"},
    {"着色器等级", "ShaderLevel"},
    {"显卡名称", "GraphicsName"},
    {"显卡类型", "GraphicsKind"},
    {"显卡支持多线程", "GraphicsThreads"},
    {"显卡版本", "GraphicsVersion"},
    {"显存", "GraphicsMemory"},
    {"显卡标识", "GraphicsId"},
    {"显卡供应商", "GraphicsVendor"},
    {"显卡供应商标识码", "GraphicsVendorId"},
    {"设备模式", "Model"},
    {"设备名称", "Name"},
    {"设备类型", "Kind"},
    {"设备标识", "UniqueId"},
    {"最大图片尺寸", "LargestTexture"},
    {"支持非二次冥", "TexturesOfAnySize"},
    {"支持渲染目标数量", "RenderTargets"},
    {"支持3D贴图", "VolumeTextures"},
    {"支持加速度", "Accelerometer"},
    {"支持陀螺仪", "Gyroscope"},
    {"支持定位", "Location"},
    {"支持震动", "Vibration"},
    {"支持声音", "Speaker"},
    {"支持阴影", "Shadows"},
    {"支持异步GPU回传", "GraphicsReadBack"},
};
// Kept apart from the orientation labels because `GetScreenInfo` puts the size lines between the
// two groups.
constexpr ReportLabel kDisplayLabels[] = {{"", "DotsPerInch"}, {"", "SleepSeconds"}};
constexpr ReportLabel kOrientationLabels[] = {
    {"全屏", "FullScreen"},
    {"屏幕方向", "Orientation"},
    {"", "TurnsToLandscapeLeft"},
    {"", "TurnsToLandscapeRight"},
    {"", "TurnsToPortrait"},
    {"", "TurnsUpsideDown"},
};
constexpr ReportLabel kInputLabels[] = {
    {"加速度", "Acceleration"},
    {"触点数", "TouchCount"},
    {"支持触摸", "TakesTouches"},
    {"支持3D触摸", "TakesPressure"},
    {"支持触笔", "TakesStylus"},
    {"开启多点触摸", "TakesSeveralTouches"},
    {"有无鼠标", "TakesPointer"},
};
// clang-format on

std::string ValueText(const Any& value) {
  // Flags are taken out first and do not reach the parser. An empty value, or one the parser has
  // no text for, gives an empty string.
  if (bool flag = false; value.TryGet(flag)) return ToText(flag);
  return value ? Parser::ObjectToString(value).value_or("") : "";
}

// Reads each property without an object, so the facts must be static. With the label for memory
// and a value of 8192, the line is "系统内存(MemoryMegabytes)(MB)：8192".
template <class Facts>
std::string ReportLines(std::span<const ReportLabel> labels) {
  std::string text;
  for (const auto& [words, name, unit] : labels) {
    const PropertyInfo* property = PropertyUtil::GetProperty(TypeOf<Facts>(), name);
    text += std::string(words) + "(" + name + ")" + unit + "：";
    text += (property ? ValueText(property->GetValue(nullptr)) : kNotAvailable) + "\n";
  }
  return text;
}

// There is no graphics device to put these questions to.
std::string CapabilityBlock(const std::string& test, std::initializer_list<const char*> members) {
  // One red heading for the question, then a line for each member asked about, all with the same
  // answer.
  std::string text = "\n<color=\"#ff0000\">" + test + "()</color>\n";
  for (const char* member : members) text += "(" + std::string(member) + ")：" + kNotAvailable + "\n";
  return text;
}

// Without an object, the static members alone.
void AppendMembers(const Type& type, const void* object, std::string& sb) {
  sb += "\n---------反射获取" + std::string(type.Name()) + "-------------\n";
  std::vector<const MemberInfo*> members;
  for (const FieldInfo* field : PropertyUtil::GetFields(type, true)) {
    // An instance field has no place to be read from without an object, so it is left out of the
    // list.
    if (object || field->IsStatic) members.push_back(field);
  }
  for (const PropertyInfo* property : PropertyUtil::GetProperties(type)) {
    if (object || property->IsStatic) members.push_back(property);
  }
  // Fields and properties are mixed into one order by name. Being stable, the sort keeps a field
  // ahead of a property whose name compares equal.
  std::ranges::stable_sort(members, [](auto* a, auto* b) { return SysInfoUtil::SortMemberInfo(*a, *b) < 0; });
  // The guard surrounds the whole loop: the first getter that throws ends the listing. Lines
  // written before it stay, and the error text follows them.
  try {
    for (const MemberInfo* member : members) {
      // `Kind` decides which cast is valid, since the list holds both sorts through their common
      // base.
      const Any value = member->Kind == MemberKind::Field ? static_cast<const FieldInfo*>(member)->GetValue(object)
                                                          : static_cast<const PropertyInfo*>(member)->GetValue(object);
      sb += "(" + std::string(type.Name()) + "." + std::string(member->Name) + ")：" + ValueText(value) + "\n";
    }
  } catch (const std::exception& error) {
    sb += std::string(error.what()) + "\n";
  }
}

// Takes the text by value and returns it with the static members of `Facts` added, so a report can
// end in a single expression.
template <class Facts>
std::string WithFacts(std::string text) {
  AppendMembers(TypeOf<Facts>(), nullptr, text);
  return text;
}

std::string AnalyticsDeviceId() {
  try {
    return AnalyticsSdk::GetDeviceId();
  } catch (const Engine::NotAvailableError&) {
    return kNotAvailable;
  }
}

}  // namespace

std::string SysInfoUtil::GetDesc(ESysInfo kind) {
  // The order must follow the values of `ESysInfo`; a report put in the wrong place would answer
  // for another kind.
  static constexpr std::string (*kReports[])() = {
      GetSysInfo, GetScreenInfo, GetInputInfo, GetAppInfo, GetQualityInfo, MemoryUtil::GetMemoryString, GetCustomInfo};
  // The cast to an unsigned type turns a negative value into a huge one, so a single comparison
  // catches both ends. A kind beyond the table gives an empty text.
  return static_cast<size_t>(kind) < std::size(kReports) ? kReports[static_cast<size_t>(kind)]() : "";
}

std::string SysInfoUtil::GetSysInfo() {
  // Device facts appear twice: here with labels in a chosen order, and at the end by member name.
  std::string text = "网络地址(IP)：" + GetIP() + "\n" + ReportLines<DeviceFacts>(kDeviceLabels);
  text += CapabilityBlock("TakesTextureFormat", {"Rgb24", "Rgba32"});
  text += CapabilityBlock("TakesTargetFormat", {"Rgb24"});
  text += CapabilityBlock("BlendsOnTargetFormat", {"Rgb24"});
  text += CapabilityBlock("DefaultGraphicsFormat", {"Color"});
  return WithFacts<DeviceFacts>(text);
}

std::string SysInfoUtil::GetScreenInfo() {
  const std::string size = ToText(Engine::Screen::Width()) + "X" + ToText(Engine::Screen::Height());
  std::string text = "分辨率(Width X Height)：" + size + "\n" + ReportLines<ScreenFacts>(kDisplayLabels);
  // The list of sizes has one entry, the current size, under index 0.
  text += "Size：" + size + "\nSizes：\n0:" + size + "\n";
  return WithFacts<ScreenFacts>(text + ReportLines<ScreenFacts>(kOrientationLabels));
}

std::string SysInfoUtil::GetInputInfo() {
  return WithFacts<InputFacts>(ReportLines<InputFacts>(kInputLabels));
}

std::string SysInfoUtil::GetAppInfo() {
  return WithFacts<ApplicationFacts>("尚未统计");
}

std::string SysInfoUtil::GetQualityInfo() {
  return WithFacts<QualityFacts>("尚未统计");
}

std::string SysInfoUtil::GetCustomInfo() {
  // No line end is needed after the identifier, because the member listing starts with one.
  return WithFacts<RegionFacts>("Analytics.getDeviceId()=" + AnalyticsDeviceId());
}

std::string SysInfoUtil::GetIP() {
  const auto addresses = Engine::Device::NetworkAddresses();
  // Of several addresses the last one listed is used; with none the line stays empty after its
  // label.
  return addresses.empty() ? "" : addresses.back();
}

void SysInfoUtil::AppendGetPropertiesToSB(const Type& type, std::string& sb) {
  // With a type and no object, instance members are left out.
  AppendMembers(type, nullptr, sb);
}

void SysInfoUtil::AppendPropertiesToSB(const Any& obj, std::string& sb) {
  // Uses the type the value actually holds and its address, so instance members are listed along
  // with static ones. An empty value has no type to follow, hence the check.
  if (obj) return AppendMembers(*obj.GetType(), obj.Address(), sb);
  sb += "There is no object to list\n";
}

int SysInfoUtil::SortMemberInfo(const MemberInfo& a, const MemberInfo& b) {
  // Negative when `a` goes first; `AppendMembers` sorts by that sign.
  return CompareText(a.Name, b.Name);
}

}  // namespace QuarnCore::Client::DebugTool
