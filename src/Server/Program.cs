Console.WriteLine("Halyard");
