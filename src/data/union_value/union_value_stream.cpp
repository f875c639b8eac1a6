#include "data/union_value/union_value_containers.h"
#include "data/union_value/union_value_serializer.h"
#include "io/input_stream.h"
#include "io/output_stream.h"

// A value is its elements as a list, its elements as a map, and its content as a tagged value; parts that it lacks are
// the count -1 or the tag 0.
namespace QuarnCore {
namespace {

constexpr int32_t kLeastBytes = 3;  // of one value

struct ValueWriter {
  IO::IOutputStream& output;
  int32_t depth = 0;

  void Write(const UnionValue& value) {
    const NestingLevel<IOError> level(depth, output.NESTING_LIMIT);
    const auto write = [this](const UnionValue& each) { Write(each); };
    const auto map = value.Map();
    output.PutList(value.Arr(), write);
    output.PutMap(map ? map->Entries() : nullptr, write, write);
    output.PutData(value.IsNative() ? value.Value() : Any());
  }
};

struct ValueReader {
  IO::IInputStream& input;
  int32_t depth = 0;

  UnionValue Read() {
    const NestingLevel<IOError> level(depth, input.NESTING_LIMIT);
    Ref<UnionValueArray> array;
    Ref<UnionValueMap> map;
    int32_t count = input.GetCount(kLeastBytes);
    if (count >= 0) array = New<UnionValueArray>();
    for (; count > 0; --count) array->Add(Read());
    count = input.GetCount(2 * kLeastBytes);
    if (count >= 0) map = New<UnionValueMap>();
    for (; count > 0; --count) {
      const UnionValue key = Read();
      map->Set(key, Read());
    }
    const Any datum = input.GetData();
    return array ? UnionValue(array) : map ? UnionValue(map) : UnionValue::Create(datum);
  }
};

}  // namespace

void UnionValueSerializer::WriteToStream(IO::IOutputStream& output, const UnionValue& value) {
  ValueWriter{output}.Write(value);
}

UnionValue UnionValueSerializer::ReadFromStream(IO::IInputStream& input) {
  return ValueReader{input}.Read();
}

}  // namespace QuarnCore
