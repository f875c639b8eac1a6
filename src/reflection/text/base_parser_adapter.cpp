/*
 * Converts values to text and back as their type records describe them. TryParse and ToString are
 * the guarded entries; behind them Decode and Encode settle strings, byte arrays and leaf types
 * first, then types with an adapter of their own, then arrays, lists, maps and objects with
 * fields. Elements pass through the guarded entries again, so a broken one is logged and replaced
 * while the rest is still converted. A depth counter for each thread ends conversions that nest
 * too deep.
 */
#include "reflection/text/base_parser_adapter.h"

#include <algorithm>
#include <vector>

#include "core/collections/array.h"
#include "core/log/logger.h"
#include "core/nesting.h"
#include "core/pools/collection_pool.h"
#include "core/pools/string_builder_pool.h"
#include "core/text/encoding.h"
#include "reflection/access/or_default.h"
#include "reflection/access/property_util.h"
#include "reflection/text/leaf_text.h"

namespace QuarnCore {
namespace {

using ByteArray = Array<uint8_t>;

// 16777216 cells, counted as rows times the longest row of a two-dimensional array.
constexpr size_t kMaxCells = 1 << 24;

// A type of its own, so that Guard can tell it from the errors that cost a single element.
QUARN_ERROR(NestingError, Exception);

// Conversions inside one another; the outermost reports it when they nest too deep. Each takes much stack.
thread_local int32_t conversion_depth = 0;
constexpr int32_t kMostConversions = 100;

void LogError(const std::exception& error) {
  static Log::LazyLogger log("Parser");
  log.Error(error.what(), error);
}

// Runs one conversion; false when it raised an error, which is then logged.
template <class F>
bool Guard(F&& convert) {
  try {
    const NestingLevel<NestingError> level(conversion_depth, kMostConversions);
    convert();
    return true;
  } catch (const NestingError& error) {
    // `level` is gone when a handler runs, so the depth is the caller's again. Above 0 an outer
    // conversion is still open and must get the error; at 0 this is the outermost one, which logs
    // it once. Other errors end at the level where they arise.
    if (conversion_depth > 0) {
      throw;
    }
    LogError(error);
  } catch (const std::exception& error) {
    LogError(error);
  }
  return false;
}

[[noreturn]] void FailRank(const Type& type) {
  throw NotSupportedError("Not Support Array Rank : " + std::to_string(type.Rank()));
}

void CheckGeneric(const Type& type, std::string_view what) {
  if (type.Arguments().empty()) {
    throw NotSupportedError("Not Support No Generic " + std::string(what) + " : " + type.FullName());
  }
}

}  // namespace

char BaseParserAdapter::REGION_L = '{';
char BaseParserAdapter::REGION_R = '}';
char BaseParserAdapter::SEPARATOR = ',';

bool BaseParserAdapter::TryParse(const Text& text, const Type& type, Any& value) {
  bool read = false;
  value = Any();
  // A conversion can fail with the value partly filled, so what it left is dropped. False without
  // an error means that the text held no value, such as an empty text for a list.
  if (!Guard([&] { read = Decode(text, type, value); })) {
    value = Any();
    return false;
  }
  return read;
}

Text BaseParserAdapter::ToString(const Any& value) {
  Text text;
  return Guard([&] { text = Encode(value); }) ? text : std::nullopt;
}

bool BaseParserAdapter::Decode(const Text& text, const Type& type, Any& value) {
  // The order matters. Strings, byte arrays and leaf types accept a null or empty text, while for
  // the types behind the check below it means no value. Byte arrays must also come before the
  // switch, since they are written as hex and not cell by cell.
  if (type.IsString()) {
    value = Any(text);
    return true;
  }
  if (&type == &TypeOf<ByteArray>()) {
    value = Any(CUtils::HexToBin(text));
    return true;
  }
  if (IsLeaf(type)) {
    return DecodeLeaf(text.value_or(""), type, value);
  }
  if (!text || text->empty()) {
    return false;
  }
  // An adapter registered for the type goes before the handling by kind, here as in Encode, so
  // both directions use the same format.
  if (TypeParserAdapter* own = Parser::GetTypeAdapter(type)) {
    return own->TryParse(text, value);
  }
  switch (type.Kind()) {
    case TypeKind::Array:
      return DecodeArray(*text, type, value);
    case TypeKind::List:
      return DecodeList(*text, type, value);
    case TypeKind::Map:
      return DecodeDictionary(*text, type, value);
    default:
      return DecodeFields(*text, type, value);
  }
}

Text BaseParserAdapter::Encode(const Any& value) {
  // Null becomes an empty text, which Decode takes as no value for arrays, lists, maps and
  // objects.
  if (value.IsNull()) {
    return "";
  }
  const Type& type = *value.GetType();
  if (type.IsString()) {
    return value.As<std::string>();
  }
  if (&type == &TypeOf<ByteArray>()) {
    return CUtils::BinToHex(value.As<Ref<ByteArray>>());
  }
  if (IsLeaf(type)) {
    return EncodeLeaf(value);
  }
  if (TypeParserAdapter* own = Parser::GetTypeAdapter(type)) {
    return own->ToString(value);
  }
  auto writer = StringBuilderObjectPool::AllocAutoRelease();
  std::string& text = writer->Output();
  bool written = type.Kind() == TypeKind::Array  ? EnocdeArray(value, text)
                 : type.Kind() == TypeKind::List ? EncodeList(value, text)
                 : type.Kind() == TypeKind::Map  ? EncodeDictionary(value, text)
                                                 : EncodeFields(value, text);
  // `text` belongs to the pooled writer, which is released on return, so the result must be a
  // copy.
  return written ? Text(text) : std::nullopt;
}

void BaseParserAdapter::EncodeElement(const Any& value, bool braced, std::string& text) {
  // An element that can't be converted is written as an empty text. Its braces and separators
  // stay, so the elements after it keep their positions.
  std::string element = ToString(value).value_or("");
  if (braced) {
    text += REGION_L;
  }
  text += element;
  if (braced) {
    text += REGION_R;
  }
}

bool BaseParserAdapter::IsRegionElement(const Type& type) {
  // Elements that aren't value types may hold separators themselves and need braces: a list with
  // the lists 1, 2 and 3, 4 becomes "{1,2},{3,4}", while a list of integers stays "1,2".
  return !type.IsValueType();
}

bool BaseParserAdapter::DecodeArray(std::string_view text, const Type& type, Any& array) {
  auto read_row = [this](std::string_view row, const Type& element) {
    auto cells = CollectionObjectPool<Any>::AllocList();
    for (TextRegionIterator it(row); it.MoveNext();) {
      Any cell;
      TryParse(std::string(it.Current()), element, cell);
      // A cell that can't be read is filled with a default rather than left out, which would shift
      // the cells behind it.
      cells->Add(OrDefault(std::move(cell), element));
    }
    return cells;
  };
  const ListOps& list = *type.List();
  if (type.Rank() == 1) {
    auto cells = read_row(text, list.element());
    array = list.create(cells->Count());
    for (int32_t i = 0; i < cells->Count(); ++i) {
      list.set(array.Address(), i, (*cells)[i]);
    }
    return true;
  }
  if (type.Rank() > 2) {
    FailRank(type);
  }
  // The rows are all read before the array is made, because its width is that of the longest row.
  std::vector<AutoReleaseList<Any>> rows;
  int32_t columns = 0;
  for (TextRegionIterator it(text); it.MoveNext();) {
    rows.push_back(read_row(it.Current(), list.element()));
    columns = std::max(columns, rows.back()->Count());
  }
  // One long row widens the others: 10000 rows, one of them with 10000 cells, would need 100000000
  // cells and are refused. The product is taken in size_t, as int32_t could overflow.
  if (rows.size() * static_cast<size_t>(columns) > kMaxCells) {  // a few bytes can ask for all memory
    throw ArgumentOutOfRangeError("The array is too large");
  }
  const int32_t lengths[] = {static_cast<int32_t>(rows.size()), columns};
  array = list.create(lengths);
  // Cells lie row after row. "{1,2,3},{4}" gives 2 rows and 3 columns, so the 4 goes to index 1 *
  // 3 + 0 = 3, and indexes 4 and 5 keep what create() put there.
  for (int32_t x = 0; x < lengths[0]; ++x) {
    const ArrayList<Any>& row = *rows[static_cast<size_t>(x)];
    for (int32_t y = 0; y < row.Count(); ++y) {
      list.set(array.Address(), x * columns + y, row[y]);
    }
  }
  return true;
}

bool BaseParserAdapter::EnocdeArray(const Any& array, std::string& text) {
  const Type& type = *array.GetType();
  const ListOps& list = *type.List();
  if (type.Rank() == 1) {
    EncodeElements(list, array, text);
    return true;
  }
  if (type.Rank() > 2) {
    FailRank(type);
  }
  bool braced = IsRegionElement(list.element());
  int32_t columns = list.length(array.Address(), 1);
  for (int32_t x = 0; x < list.length(array.Address(), 0); ++x) {
    if (x > 0) {
      text += SEPARATOR;
    }
    // A row has braces whatever its cells are; `braced` concerns the cells alone. Integers in two
    // rows of two give "{1,2},{3,4}".
    text += REGION_L;
    for (int32_t y = 0; y < columns; ++y) {
      if (y > 0) {
        text += SEPARATOR;
      }
      EncodeElement(list.get(array.Address(), x * columns + y), braced, text);
    }
    text += REGION_R;
  }
  return true;
}

void BaseParserAdapter::EncodeElements(const ListOps& list, const Any& value, std::string& text) {
  bool braced = IsRegionElement(list.element());
  for (int32_t i = 0; i < list.count(value.Address()); ++i) {
    if (i > 0) {
      text += SEPARATOR;
    }
    EncodeElement(list.get(value.Address(), i), braced, text);
  }
}

bool BaseParserAdapter::DecodeList(std::string_view text, const Type& type, Any& list) {
  // Refuses a list type without arguments before its element type is needed.
  CheckGeneric(type, "List");
  const ListOps* ops = type.List();
  list = type.Create();
  for (TextRegionIterator it(text); it.MoveNext();) {
    Any element;
    TryParse(std::string(it.Current()), ops->element(), element);
    ops->add(list.Address(), OrDefault(element, ops->element()));
  }
  return true;
}

bool BaseParserAdapter::EncodeList(const Any& list, std::string& text) {
  CheckGeneric(*list.GetType(), "List");
  EncodeElements(*list.GetType()->List(), list, text);
  return true;
}

bool BaseParserAdapter::DecodeDictionary(std::string_view text, const Type& type, Any& map) {
  CheckGeneric(type, "Dictionary");
  const MapOps* ops = type.Map();
  map = type.Create();
  for (TextRegionIterator entries(text); entries.MoveNext();) {
    // An entry is a region with two parts: from "{1,5},{2,6}" the outer iterator gives "1,5", and
    // this one gives "1" and then "5".
    TextRegionIterator parts(entries.Current());
    Any key;
    Any value;
    if (parts.MoveNext()) {
      TryParse(std::string(parts.Current()), ops->key(), key);
    }
    if (parts.MoveNext()) {
      TryParse(std::string(parts.Current()), ops->value(), value);
    }
    // An entry whose key is missing or unreadable is dropped, while a missing or unreadable value
    // becomes a default under its key.
    if (!key.IsNull()) {
      ops->add(map.Address(), key, OrDefault(value, ops->value()));
    }
  }
  return true;
}

bool BaseParserAdapter::EncodeDictionary(const Any& map, std::string& text) {
  const Type& type = *map.GetType();
  CheckGeneric(type, "Dictionary");
  bool key_braced = IsRegionElement(type.Map()->key());
  bool value_braced = IsRegionElement(type.Map()->value());
  bool first = true;
  type.Map()->ForEach(map.Address(), [&](const Any& key, const Any& value) {
    if (!first) {
      text += SEPARATOR;
    }
    first = false;
    // The entry's own braces keep its separator apart from those between entries: a map from 1 to
    // the list 2, 3 gives "{1,{2,3}}".
    text += REGION_L;
    EncodeElement(key, key_braced, text);
    text += SEPARATOR;
    EncodeElement(value, value_braced, text);
    text += REGION_R;
  });
  return true;
}

bool BaseParserAdapter::DecodeFields(std::string_view text, const Type& type, Any& object) {
  object = type.Create();
  for (TextRegionIterator it(text); it.MoveNext();) {
    std::string_view element = it.Current();
    // The first split sign ends the name, and any later one belongs to the value. Without one, the
    // whole element is looked up as a name.
    size_t split = element.find(field_split);
    const FieldInfo* field = Reflection::PropertyUtil::GetField(type, element.substr(0, split));
    // Unknown names are skipped before the check for a value, so text with extra fields can still
    // be read. A known field without a value throws, which gives up the whole object.
    if (!field || field->IsStatic) {
      continue;
    }
    if (split == std::string_view::npos) {
      throw FormatError("Field without a value : " + std::string(field->Name));
    }
    Any value;
    TryParse(std::string(element.substr(split + 1)), field->FieldType(), value);
    // A field that can't be read is set to a default; one that the text doesn't mention keeps what
    // Create() gave it.
    field->SetValue(object.Address(), OrDefault(value, field->FieldType()));
  }
  return true;
}

bool BaseParserAdapter::EncodeFields(const Any& object, std::string& text) {
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(*object.GetType(), true)) {
    Any value = field->IsStatic ? Any() : field->GetValue(object.Address());
    // Null fields are left out, as are static ones, for which the line above puts in a null.
    if (value.IsNull()) {
      continue;
    }
    // Relies on `text` being empty on entry: anything in it counts as an earlier field and brings
    // a separator.
    if (!text.empty()) {
      text += SEPARATOR;
    }
    text.append(1, REGION_L).append(field->Name) += field_split;
    // No braces around the value, since those around the whole field already enclose its
    // separators.
    EncodeElement(value, false, text);
    text += REGION_R;
  }
  return true;
}

}  // namespace QuarnCore
