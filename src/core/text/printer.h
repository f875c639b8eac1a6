#pragma once

#include <cstdint>
#include <functional>
#include <iosfwd>
#include <string>
#include <string_view>

#include "core/text/text_arg.h"

// The line shapes of the plain-text reports.
namespace QuarnCore::Printer {

// "[name : value]" and "name = value", the name padded on the left to `namePlaceHolder` characters.
void PrintTitle(std::ostream& output, std::string_view name, const TextArg& value, std::string_view prefix,
                int32_t namePlaceHolder);
void PrintLine(std::ostream& output, std::string_view name, const TextArg& value, std::string_view prefix,
               int32_t namePlaceHolder, std::string_view suffix);
void PrintLineSeparator(std::ostream& output, int32_t totalPlaceHolder);

// Writes one error of a chain in place of the usual form.
using ErrorPrinter = std::function<void(const std::exception& err, std::ostream& output)>;

// The error and each of its inner errors: class, message and stack trace.
void FullStackTrace(const std::exception& err, std::ostream& output, const ErrorPrinter& format = nullptr);
std::string FullStackTrace(const std::exception& err, const ErrorPrinter& format = nullptr);

}  // namespace QuarnCore::Printer
