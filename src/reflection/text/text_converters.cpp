/*
 * Converts single values strictly, through a table from type to converter that the constructor
 * fills. Decode and Encode both go through TryGetConverter, so an override of it changes both. The
 * converters hold no state, and a text they can't read ends in an exception that passes through
 * Decode to the caller.
 */
#include "reflection/text/text_converters.h"

#include "core/collections/array.h"
#include "core/text/encoding.h"
#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "core/time/date_time.h"
#include "reflection/access/conversions.h"
#include "reflection/text/leaf_text.h"

namespace QuarnCore {
namespace {

using ByteArray = Array<uint8_t>;

// Supplies the type under which Regist files the converter.
template <class T>
struct ConverterOf : ITextConverter {
  const Type& ParserType() const override { return TypeOf<T>(); }
};

template <class T>
struct NumberConverter : ConverterOf<T> {
  Text Encode(const Type&, const Any& value) const override {
    const T number = value.As<T>();
    // Has to come before the test for signed types, which is true for floating-point types as
    // well; these would then not compile in the braces of int64_t.
    if constexpr (std::is_floating_point_v<T>) {
      return ToText(number);
    } else if constexpr (std::is_signed_v<T>) {
      // Widening keeps the value: an int8_t of -1 stays -1, and below a uint8_t of 255 stays 255.
      return ToText(int64_t{number});
    } else {
      return ToText(uint64_t{number});
    }
  }
  Any Decode(const Type&, const std::string& text) const override { return Any(ParseNumber<T>(text)); }
};

// Serves every enumeration, so it relies on the type passed to Decode. It is kept beside the
// table, not in it.
struct EnumConverter : ITextConverter {
  const Type& ParserType() const override { return TypeOf<Any>(); }  // stands for no single type
  Text Encode(const Type&, const Any& value) const override { return EncodeLeaf(value); }
  Any Decode(const Type& type, const std::string& text) const override {
    Any value;
    if (!CUtils::TryParseEnum(type, text, true, value)) {
      // TryParseEnum reports failure by its result, which strict reading has to turn into an
      // error.
      throw ArgumentError("\"" + text + "\" is no member of " + type.FullName());
    }
    return value;
  }
};

struct StringConverter : ConverterOf<std::string> {
  Text Encode(const Type&, const Any& value) const override {
    Text text;
    // A value that can't be had as a text gives none, not an error.
    return value.TryGet(text) ? text : std::nullopt;
  }
  Any Decode(const Type&, const std::string& text) const override { return Any(text); }
};

struct CharConverter : ConverterOf<char16_t> {
  Text Encode(const Type&, const Any& value) const override { return ToText(int32_t{value.As<char16_t>()}); }
  Any Decode(const Type&, const std::string& text) const override {
    // Parsed as a uint16_t, the range of one char16_t: "65" gives 'A'.
    return Any(static_cast<char16_t>(ParseNumber<uint16_t>(text)));
  }
};

struct BytesConverter : ConverterOf<ByteArray> {
  Text Encode(const Type&, const Any& value) const override { return CUtils::BinToHex(value.As<Ref<ByteArray>>()); }
  Any Decode(const Type&, const std::string& text) const override { return Any(CUtils::HexToBin(text)); }
};

struct BoolConverter : ConverterOf<bool> {
  Text Encode(const Type&, const Any& value) const override { return ToText(value.As<bool>()); }
  Any Decode(const Type&, const std::string& text) const override { return Any(ParseTrueOrFalse(text)); }
};

struct DateTimeConverter : ConverterOf<DateTime> {
  // The same stamp that EncodeLeaf writes, so both conversions share one form for dates.
  Text Encode(const Type&, const Any& value) const override { return value.As<DateTime>().ToStamp(); }
  Any Decode(const Type&, const std::string& text) const override {
    DateTime value;
    if (!DateTime::TryParseStamp(text, value)) throw FormatError("\"" + text + "\" is no date and time");
    return Any(value);
  }
};

struct TimeSpanConverter : ConverterOf<TimeSpan> {
  // A time span is its plain count of ticks, as in EncodeLeaf.
  Text Encode(const Type&, const Any& value) const override { return ToText(value.As<TimeSpan>().Ticks()); }
  Any Decode(const Type&, const std::string& text) const override { return Any(TimeSpan(ParseNumber<int64_t>(text))); }
};

// Registers from left to right, so of two converters for one type the later would stay.
template <class... C>
void RegistAll(TextConverters& converters) {
  (converters.Regist(New<const C>()), ...);
}

}  // namespace

TextConverters::TextConverters() : enumConverter(New<const EnumConverter>()) {
  RegistAll<StringConverter, CharConverter, BytesConverter, BoolConverter, DateTimeConverter, TimeSpanConverter,
            NumberConverter<int32_t>, NumberConverter<uint32_t>, NumberConverter<int64_t>, NumberConverter<uint64_t>,
            NumberConverter<int16_t>, NumberConverter<uint16_t>, NumberConverter<int8_t>, NumberConverter<uint8_t>,
            NumberConverter<float>, NumberConverter<double>>(*this);
}

void TextConverters::Regist(Ref<const ITextConverter> converter) {
  // Read before the converter is moved from.
  const Type* type = &converter->ParserType();
  converters.Put(type, std::move(converter));
}

bool TextConverters::TryGetConverter(const Type& type, const ITextConverter*& converter) const {
  // The table is asked first, so a converter registered for one enumeration goes before the
  // general one. The pointer handed out holds no reference and should not be kept across a Regist
  // for the same type.
  const auto* found = converters.Find(&type);
  converter = found ? found->get() : type.IsEnum() ? enumConverter.get() : nullptr;
  return converter != nullptr;
}

Any TextConverters::Decode(const Type& type, const std::string& text) const {
  const ITextConverter* converter = nullptr;
  // None means only that there is no converter; a bad text throws.
  return TryGetConverter(type, converter) ? converter->Decode(type, text) : Any();
}

Text TextConverters::Encode(const Type& type, const Any& value) const {
  // Checked first because the lookup below dereferences the value's type.
  if (value.IsNull()) throw NullReferenceError("There is no value to encode");
  const ITextConverter* converter = nullptr;
  // The value's own type picks the converter, while the converter is told the declared one. An
  // int32_t declared as Object is thus still written as a number.
  return TryGetConverter(*value.GetType(), converter) ? converter->Encode(type, value) : Text("");
}

}  // namespace QuarnCore
