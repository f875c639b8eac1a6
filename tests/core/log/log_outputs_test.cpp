#include "core/log/log_outputs.h"

#include <gtest/gtest.h>

#include <sstream>

#include "core/errors.h"
#include "core/log/exception_ext.h"

namespace QuarnCore::Log {
namespace {

TEST(LogOutputs, EachHasItsOwnWayWithInnerErrors) {
  const IOError error("outer", std::make_exception_ptr(std::runtime_error("inner")));
  const std::string entry = "net - lost : outer" + ExceptionExt::StackTrim(error);

  const auto file = New<std::ostringstream>();
  FileStreamLogFactory factory(file);
  factory.CreateLogger("net")->Error("lost", error);
  factory.CreateLogger("ui")->Info("shown");
  EXPECT_EQ(file->str(), entry + "\nui - shown\n");

  const auto writer = New<std::ostringstream>();
  TextWriterLogger(writer, "net").Error("lost", error);
  EXPECT_EQ(writer->str(), entry + "\nInnerException : inner\n");

  ListLogger list("net");
  ListLogger::EnableConsole = false;
  list.Error("lost", error);
  ListLogger::EnableConsole = true;
  ArrayList<std::string> kept;
  list.PopLogs(kept);
  list.PopLogs(kept);
  EXPECT_EQ(kept, ArrayList<std::string>({entry + "InnerException : inner"}));
}

}  // namespace
}  // namespace QuarnCore::Log
