#pragma once

/// Makes all modules of the library known to the running application.
void addLibraryModules();
