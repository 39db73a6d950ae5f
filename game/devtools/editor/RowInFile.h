// Changes columns of one row in a table's file, and no other byte of it.
#pragma once
#include <string>
#include <utility>
#include <vector>

// The values are texts without quotes or backslashes. A column that the row lacks is added unless it is to be empty.
// The file is replaced in one step. Returns an empty text, or why nothing was written.
std::string WriteColumns(const std::string& file, int id,
                         const std::vector<std::pair<std::string, std::string>>& columns);
