# The runtime of event scripts is built into the program as one text. It loads each file under its own name, which errors
# then show, into the table `modules`; main.lua, which imports them, comes last.
set(runtime_folder ${PROJECT_SOURCE_DIR}/src/gameevent/lua/runtime)
file(GLOB runtime_files CONFIGURE_DEPENDS ${runtime_folder}/*.lua)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${runtime_files})
list(REMOVE_ITEM runtime_files ${runtime_folder}/main.lua)

set(runtime_text "local modules = {}\n")
foreach(file ${runtime_files})
  cmake_path(GET file STEM name)
  file(READ ${file} text)
  string(APPEND runtime_text "modules.${name} = assert(load([===[local import = ... ${text}]===], '@runtime/${name}.lua'))\n")
endforeach()
file(READ ${runtime_folder}/main.lua text)
string(APPEND runtime_text "assert(load([===[local modules = ... ${text}]===], '@runtime/main.lua'))(modules)\n")

set(runtime_source ${PROJECT_BINARY_DIR}/made/gameevent/lua_string_code.cpp)
file(CONFIGURE OUTPUT ${runtime_source} @ONLY CONTENT [=[
#include "gameevent/lua/lua_string_code.h"

const std::string_view QuarnCore::GameEvent::LuaStringCode::Code = R"runtime(@runtime_text@)runtime";
]=])
target_sources(gameevent PRIVATE ${runtime_source})
