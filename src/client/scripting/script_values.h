#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/any.h"

// How battles and scenes read what scripts hand them: results, payloads and rows of data tables.
namespace QuarnCore::Client {

// ---- Tables. A script's own and a map of the compiled side both count; anything else is an InvalidCastError. ----

bool IsTable(const Any& value);
// None for a missing key.
Any FieldOf(const Any& table, const Any& key);
std::vector<std::pair<Any, Any>> PairsOf(const Any& table);

// ---- Numbers, which may come as integers or as reals; anything else is an InvalidCastError ----

double NumberOf(const Any& value);
// Toward zero.
int32_t IntegerOf(const Any& value);
// That which the value's text is, if it is one.
std::optional<int32_t> WholeNumberIn(const Any& value);

// ---- Data tables, whose cells are texts or further rows ----

using TableRow = HashMap<std::string, Any>;

// The first with that key, or none.
Ref<TableRow> FindRow(const std::string& table, const std::string& column, const Any& key, const std::string& cacheKey);
ArrayList<Ref<TableRow>> AllRows(const std::string& table);

}  // namespace QuarnCore::Client
