#pragma once

#include <string_view>

namespace QuarnCore::Lua {

// The hook script of the data center: it loads data tables, indexes them by column, and answers queries. It defines the
// global "__globalhooks_datacenter", unless the state has one already.
extern const std::string_view kDataCenterScript;

}  // namespace QuarnCore::Lua
