#pragma once

#include "io/serializable.h"
#include "reflection/xml_serializable.h"

namespace QuarnCore {

// Base of the records that others refer to by a number, unique in the process. Streams write the number in front of the
// body.
class SerialData : public IO::IExternalizable, public IO::IBeforeExternalizable {
 public:
  SerialData();

  uint32_t SerialNumber() const { return mSN; }
  // New records then get larger numbers.
  void SetSerialNumber(uint32_t value);
  void RegenSerialNumber(uint32_t value) { SetSerialNumber(value); }

  // A clone keeps the number.
  void CopyInto(SerialData& copy) const { copy.SetSerialNumber(mSN); }

  void BeforeWrite(IO::IOutputStream& output) const override;
  // A number that was read may be in use already: see GenAllSerialNumber.
  void BeforeRead(IO::IInputStream& input) override;

  // Gives the records below `alldata` whose number an earlier one has the smallest free numbers.
  static void GenAllSerialNumber(const Any& alldata);

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.SerialData", Base<IO::IExternalizable>);
    d.Property("SerialNumber", &SerialData::SerialNumber, &SerialData::SetSerialNumber,
               Xml::XmlSerializableAttribute(Xml::XmlSerializableProperty::IgnoreClone));
  }

 private:
  uint32_t mSN;
};

}  // namespace QuarnCore
