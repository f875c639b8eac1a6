#pragma once

#include <limits>

#include "data/templates/func_table.h"
#include "sync/serial_data.h"

namespace QuarnCore::GameData::Zone {

// The value of a turn speed that was not given.
inline constexpr float kNotSet = std::numeric_limits<float>::quiet_NaN();

// Gives a class its function table, which may be none. Its description calls DescribeFuncID.
template <class Base>
struct WithFuncID : Base, FuncData::IFuncData {
  Ref<FuncData::FuncTable> FuncID;

  const Ref<FuncData::FuncTable>& GetFuncID() const override { return FuncID; }
  void SetFuncID(Ref<FuncData::FuncTable> value) override { FuncID = std::move(value); }
};

// A record whose body begins with its function table.
struct FuncRecord : WithFuncID<IO::IExternalizable> {
  QUARN_RECORD(FuncRecord);
};

// A part of a template or scene that zone messages name by its serial number. A clone keeps the number.
struct ISNData : WithFuncID<SerialData> {
  virtual std::string ToString() const = 0;

  QUARN_RECORD(ISNData);
};

struct IKeyFrame {
  virtual ~IKeyFrame() = default;
  // When it fires, counted from the start of its action, spell or buff.
  virtual int32_t GetFrameMS() const = 0;
};

struct BaseKeyFrame : FuncRecord, IKeyFrame {
  int32_t FrameMS = 0;

  int32_t GetFrameMS() const final { return FrameMS; }
  std::string ToString() const;

  QUARN_RECORD(BaseKeyFrame);
};

}  // namespace QuarnCore::GameData::Zone
