/*
 * Writes titles, name and value lines, separators and error chains to a stream. Both
 * FullStackTrace forms lead to PrintError, first for the error itself and then for those EachInner
 * hands over. The string form collects the output in a pooled builder.
 */
#include "core/text/printer.h"

#include <ostream>

#include "core/log/exception_ext.h"
#include "core/pools/string_builder_pool.h"
#include "core/text/text_utils.h"
#include "core/type_names.h"

namespace QuarnCore::Printer {
namespace {

void PrintError(const std::exception& err, std::string_view label, std::ostream& output, const ErrorPrinter& format) {
  if (format) {
    // The caller's printer replaces the whole entry, so it gets no label and must write its own
    // line break.
    format(err, output);
  } else {
    output << label << TypeNameOf(err) << " : " << ExceptionExt::MessageAndStack(err) << '\n';
  }
}

}  // namespace

void PrintTitle(std::ostream& output, std::string_view name, const TextArg& value, std::string_view prefix,
                int32_t namePlaceHolder) {
  // The bracket joins the name before padding and counts towards the width: "[Name" in a width of
  // 8 gets three spaces in front.
  output << prefix << CUtils::FillPlaceHolder("[" + std::string(name), namePlaceHolder, ' ', 1) << " : "
         << value.ToString() << "]\n";
}

void PrintLine(std::ostream& output, std::string_view name, const TextArg& value, std::string_view prefix,
               int32_t namePlaceHolder, std::string_view suffix) {
  output << prefix << CUtils::FillPlaceHolder(name, namePlaceHolder, ' ', 1) << " = " << value.ToString() << suffix
         << '\n';
}

void PrintLineSeparator(std::ostream& output, int32_t totalPlaceHolder) {
  output << CUtils::SequenceChar('-', totalPlaceHolder) << '\n';
}

void FullStackTrace(const std::exception& err, std::ostream& output, const ErrorPrinter& format) {
  PrintError(err, "Exception : ", output, format);
  ExceptionExt::EachInner(err,
                          [&](const std::exception& inner) { PrintError(inner, "InnerException : ", output, format); });
}

std::string FullStackTrace(const std::exception& err, const ErrorPrinter& format) {
  auto writer = StringBuilderObjectPool::AllocAutoRelease();
  FullStackTrace(err, *writer, format);
  // The text must be taken out while `writer` still holds the builder.
  return writer->ToString();
}

}  // namespace QuarnCore::Printer
