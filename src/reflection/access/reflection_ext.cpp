/*
 * Spells types the way source code would write them and answers simple questions about their kind.
 * Both naming functions share DefineName and pass themselves in, so nested type arguments are
 * written in the same style as the outer type. Nothing is stored between calls.
 */
#include "reflection/access/reflection_ext.h"

#include <algorithm>
#include <iterator>

#include "core/time/date_time.h"

namespace QuarnCore {
namespace {

constexpr std::pair<std::string_view, std::string_view> kKeywords[] = {
    {"System.Object", "object"}, {"System.String", "string"},   {"System.Boolean", "bool"},  {"System.Byte", "byte"},
    {"System.Char", "char"},     {"System.Decimal", "decimal"}, {"System.Double", "double"}, {"System.Int16", "short"},
    {"System.Int32", "int"},     {"System.Int64", "long"},      {"System.SByte", "sbyte"},   {"System.Single", "float"},
    {"System.UInt16", "ushort"}, {"System.UInt32", "uint"},     {"System.UInt64", "ulong"},  {"System.Void", "void"},
};

// A keyword wins over any other spelling; arrays and types without arguments keep the given name.
// Otherwise the part from the backtick on is replaced: HashMap`2 with int and string becomes
// "HashMap<int, string>".
std::string DefineName(const Type& type, std::string_view name, std::string (*argumentName)(const Type&)) {
  if (std::string_view keyword = ReflectionExt::ToPrimitiveName(type); !keyword.empty()) return std::string(keyword);
  if (type.Arguments().empty() || type.Kind() == TypeKind::Array) return std::string(name);
  std::string text(name.substr(0, name.find('`')));
  // Opens the list before the first argument and parts the later ones. The list can't be empty
  // here, so the closing bracket always has its partner.
  const char* separator = "<";
  for (const Type* argument : type.Arguments()) {
    text.append(separator).append(argumentName(*argument));
    separator = ", ";
  }
  return text + ">";
}

}  // namespace

std::string_view ReflectionExt::ToPrimitiveName(const Type& type) {
  auto found = std::ranges::find(kKeywords, type.FullName(), &std::pair<std::string_view, std::string_view>::first);
  return found == std::end(kKeywords) ? std::string_view() : found->second;
}

std::string ReflectionExt::ToTypeDefineName(const Type& type) {
  return DefineName(type, type.Name(), &ToTypeDefineName);
}

std::string ReflectionExt::ToTypeDefineFullName(const Type& type) {
  std::string name = DefineName(type, type.FullName(), &ToTypeDefineFullName);
  // Enclosing classes are joined by a plus sign in the full name.
  std::ranges::replace(name, '+', '.');
  return name;
}

bool ReflectionExt::IsPrimitiveData(const Type& type) {
  return type.IsEnum() || type.IsPrimitive() || type.IsString() || &type == &TypeOf<DateTime>() ||
         &type == &TypeOf<TimeSpan>();
}

bool ReflectionExt::IsInterfaceOf(const Type& type, const Type& interfaceType) {
  return std::ranges::find(type.Interfaces(), &interfaceType) != type.Interfaces().end();
}

// The out parameter is written in either case, so a caller never sees a leftover value. Arrays
// have a kind of their own and give false.
bool ReflectionExt::IsGenericList(const Type& type, const Type*& etype) {
  const bool isList = type.Kind() == TypeKind::List;
  etype = isList ? type.Arguments()[0] : nullptr;
  return isList;
}

bool ReflectionExt::IsGenericMap(const Type& type, const Type*& ktype, const Type*& vtype) {
  const bool isMap = type.Kind() == TypeKind::Map;
  ktype = isMap ? type.Arguments()[0] : nullptr;
  vtype = isMap ? type.Arguments()[1] : nullptr;
  return isMap;
}

}  // namespace QuarnCore
