# Packs the design tables into the form in which the game reads them: build/<preset>/content is its second content folder.
get_property(folders GLOBAL PROPERTY FOLDERS_UP_TO_foundation)
add_linked_program(pack-tables "${folders}" tools/pack-tables.cpp)

file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/tables/*.json)
set(PACKED_TABLES ${CMAKE_BINARY_DIR}/content/Params)
add_custom_command(
    OUTPUT ${PACKED_TABLES}/versions.txt
    COMMAND pack-tables ${CMAKE_SOURCE_DIR}/content/tables ${PACKED_TABLES}
    DEPENDS pack-tables ${tables}
    COMMENT "Packing the design tables"
    VERBATIM)
add_custom_target(packed_tables ALL DEPENDS ${PACKED_TABLES}/versions.txt)
