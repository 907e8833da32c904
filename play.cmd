@echo off
rem Starts the game: fetches and builds what is missing, then runs the local server for as long as the window is open.
setlocal
pushd "%~dp0"

set problem=Halyard needs the .NET 10 SDK: https://dotnet.microsoft.com/download/dotnet/10.0
dotnet --list-sdks 2>nul | findstr /b 10. >nul || goto failed

fc content\package-lock.json content\node_modules\.halyard-lock >nul 2>nul && goto build
set problem=Halyard needs Node.js: https://nodejs.org
where npm >nul 2>nul || goto failed
echo Fetching fonts, faces and symbols
set problem=npm could not fetch them. Is there a network?
cd content
call npm ci --ignore-scripts --no-audit --no-fund --no-update-notifier --loglevel=error >nul || goto failed
cd ..
copy content\package-lock.json content\node_modules\.halyard-lock >nul

:build
echo Preparing the game, which takes a few minutes the first time
set problem=The game could not be built; the lines above say why.
rem Whoever plays can do nothing about weaknesses of packages.
dotnet msbuild src/Tools -restore -nologo -v:q -noWarn:NU1901,NU1902,NU1903,NU1904 -p:Configuration=Release || goto failed
dotnet src/Tools/bin/Release/net10.0/Tools.dll build || goto failed

echo The game is starting. It ends when this window is closed.
set problem=The game has failed; the lines above say why.
dotnet src/Tools/bin/Release/net10.0/Tools.dll play && exit /b

:failed
echo %problem%
pause
exit /b 1
