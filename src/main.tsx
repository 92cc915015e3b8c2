document.getElementById('root')!.textContent = 'QelvoControl';
