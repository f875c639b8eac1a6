include(${CMAKE_CURRENT_LIST_DIR}/folder.cmake)

# Lowest first: a folder may use only those above its own line.
quarn_folder(core LIBS Threads::Threads crypto icui18n icuuc backtrace)
if(CMAKE_CXX_COMPILER_ID MATCHES "Clang")  # finds GCC's libbacktrace, but not its header, which lies among GCC's own
  execute_process(COMMAND g++ -print-file-name=include OUTPUT_VARIABLE gcc_headers OUTPUT_STRIP_TRAILING_WHITESPACE)
  target_compile_options(core PRIVATE "SHELL:-idirafter ${gcc_headers}")
endif()

quarn_folder(reflection COLD USES core)

quarn_folder(io USES reflection LIBS z)

quarn_folder(files USES io LIBS pugixml)

quarn_folder(sync USES io)

quarn_folder(geometry USES reflection)

find_package(Freetype REQUIRED)
quarn_folder(engine COLD USES files geometry LIBS curl png vorbisfile cairo Freetype::Freetype)

quarn_folder(lua COLD USES reflection LIBS lua5.4)

quarn_folder(net COLD USES io files)

quarn_folder(data COLD USES lua files sync geometry)

quarn_folder(protocol COLD USES net data)

quarn_folder(resources COLD USES engine net data LIBS ssl zip)

quarn_folder(gameevent COLD USES data net)

quarn_folder(voxel USES geometry data)

quarn_folder(trigger COLD USES data geometry)

quarn_folder(zone_data FOLDER zone/data COLD USES voxel trigger sync net)

quarn_folder(zone_trigger FOLDER zone/trigger COLD USES zone_data)

quarn_folder(zone_mirror FOLDER zone/mirror USES zone_data)

quarn_folder(zone_host FOLDER zone/host USES zone_trigger zone_mirror)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")  # makes one function of equal ones, and warns of the other's class in it
  target_compile_options(zone_host PRIVATE -fno-ipa-icf)
endif()

quarn_folder(zone_node FOLDER zone/node COLD USES zone_host)

quarn_folder(client COLD USES resources protocol gameevent zone_host)

include(${CMAKE_CURRENT_LIST_DIR}/protocol.cmake)
include(${CMAKE_CURRENT_LIST_DIR}/event_runtime.cmake)
include(${CMAKE_CURRENT_LIST_DIR}/programs.cmake)
include(${CMAKE_CURRENT_LIST_DIR}/reference.cmake)
include(${CMAKE_CURRENT_LIST_DIR}/code_modules.cmake)
