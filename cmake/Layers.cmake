# Libraries name their object files instead of holding copies: of 90 MB, in the largest.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <LINK_FLAGS> <OBJECTS>")

# A layer is a folder of rooms. Its headers are included by their name alone, so a file can move to another room
# without breaking its users; it sees its own headers and those of the layers it links, and nothing above.
function(add_layer name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.h)
  list(REMOVE_ITEM sources ${CMAKE_CURRENT_SOURCE_DIR}/main.cpp)
  set(rooms ${CMAKE_CURRENT_SOURCE_DIR})
  foreach(header ${headers})
    get_filename_component(room ${header} DIRECTORY)
    list(APPEND rooms ${room})
  endforeach()
  list(REMOVE_DUPLICATES rooms)
  add_library(${name} STATIC ${sources} ${headers})
  target_include_directories(${name} PUBLIC ${rooms})
  target_link_libraries(${name} PUBLIC ${ARGN})
  # What nearly every file includes is compiled once.
  if(name STREQUAL engine)
    target_precompile_headers(engine PRIVATE <algorithm> <functional> <map> <optional> <string> <variant> <vector>
      core/Application.h display/Group.h)
  else()
    target_precompile_headers(${name} REUSE_FROM engine)
  endif()
endfunction()
